/**
 * The settings of a build: what kind of panel it is, and where the servers outside the coach are.
 *
 * Each can be given to the build, to `npm run dev` and to `npm start` as an environment variable or in a `.env` file:
 * HALVORN_RELAY_SERVER=http://127.0.0.1:8131 npm run dev
 */
const given = import.meta.env as Record<string, string | undefined>

const text = (name: string, shipped: string) => given[`HALVORN_${name}`] ?? shipped
const flag = (name: string, shipped: boolean) => text(name, String(shipped)) === 'true'

export const buildSettings = {
  /** The build in which configurations are made: it reads app/json/config.json and leaves the module's alone. */
  configBuildMode: flag('CONFIG_BUILD_MODE', false),
  production: flag('PRODUCTION', import.meta.env.PROD),
  /** The edition: "vardane", "jurn" or "basic". */
  moduleType: text('MODULE_TYPE', 'vardane'),

  remoteHelpServer: text('REMOTE_HELP_SERVER', 'https://help.halvorn.example'),
}

export type BuildSettings = typeof buildSettings
