/**
 * The settings of a build: what kind of panel it is, and where the servers outside the coach are.
 *
 * Each can be given to the build, to `npm run dev` and to `npm start` as an environment variable or in a `.env` file:
 * HALVORN_FILE_STORE=http://127.0.0.1:8080 npm run dev
 *
 * For `npm run dev` and `npm start`, `.env.simulator` wins over `.env`. Only `.env.simulator.local` and an environment variable
 * win over that.
 */
const given = import.meta.env as Record<string, string | undefined>

const text = (name: string, shipped: string) => given[`HALVORN_${name}`] ?? shipped
const flag = (name: string, shipped: boolean) => text(name, String(shipped)) === 'true'

export const buildSettings = {
  /** The build in which configurations are made: it reads app/json/config.json and leaves the module's alone. */
  configBuildMode: flag('CONFIG_BUILD_MODE', false),
  production: flag('PRODUCTION', import.meta.env.PROD),
  /** The PIN of the module that such a build pretends to be paired with. */
  configBuildPin: text('CONFIG_BUILD_PIN', '908172'),
  /** The edition: "vardane", "jurn" or "basic". */
  moduleType: text('MODULE_TYPE', 'vardane'),
  /** What every module has as its PIN until its owner gives it another. The panel only compares with it. */
  factoryPin: text('FACTORY_PIN', '406139'),

  /** The cloud file store with the configuration of every coach, and the one for trying out new configurations. */
  fileStore: text('FILE_STORE', 'https://files.halvorn.example'),
  developmentFileStore: text('DEVELOPMENT_FILE_STORE', 'https://dev-files.halvorn.example'),

  /** Anything on the internet that always answers: the list of icons of a weather service. */
  internetProbe: text('INTERNET_PROBE', 'https://weather.halvorn.example/icons'),
  /** Connects phones that are away from their coach with its module, and the one for modules that are tried out. */
  relayServer: text('RELAY_SERVER', 'https://relay.halvorn.example'),
  developmentRelayServer: text('DEVELOPMENT_RELAY_SERVER', 'https://dev-relay.halvorn.example'),
  /** Tells whether a module is connected to the cloud, and the one for modules that use the development relay. */
  statusServer: text('STATUS_SERVER', 'https://relay.halvorn.example/status'),
  developmentStatusServer: text('DEVELOPMENT_STATUS_SERVER', 'https://dev-relay.halvorn.example/status'),

  remoteHelpServer: text('REMOTE_HELP_SERVER', 'https://help.halvorn.example'),

  /** The service that brings messages to phones, and what it calls this app. */
  pushService: text('PUSH_SERVICE', 'https://push.halvorn.example'),
  pushApplication: text('PUSH_APPLICATION', ''),

  /** The service that sends mails for the panel, the query with the key that it asks for, and who gets mails to nobody. */
  mailRelay: text('MAIL_RELAY', 'https://mail.halvorn.example'),
  mailRelayAccess: text('MAIL_RELAY_ACCESS', ''),
  mailRelayRecipient: text('MAIL_RELAY_RECIPIENT', 'panel@halvorn.example'),
  /** Who gets what the tester of configurations has found. */
  testResultsAddress: text('TEST_RESULTS_ADDRESS', 'configurations@halvorn.example'),
  /** Whom the owner can turn to. Their address also gets the mails that the owner writes. */
  supportFirm: text('SUPPORT_FIRM', 'Ostrelin Coach Electronics'),
  supportAddress: text('SUPPORT_ADDRESS', 'support@halvorn.example'),
  supportTelephone: text('SUPPORT_TELEPHONE', '+1-555-0100'),

  /** The maker of the hydronic heater. */
  heaterSupportPage: text('HEATER_SUPPORT_PAGE', 'heaters.halvorn.example'),
  heaterSupportTelephone: text('HEATER_SUPPORT_TELEPHONE', '+1-555-0107'),

  /** Where modules get their firmware. */
  firmwareStore: text('FIRMWARE_STORE', 'https://firmware.halvorn.example'),

  /** The last byte of every command that writes a configuration variable, in hex. */
  variableWriteCode: text('VARIABLE_WRITE_CODE', 'EA'),
  /** Seven bytes in hex, by which a module of the coach knows that it must clear its EEPROM. Without it none is cleared. */
  epromClearCode: text('EPROM_CLEAR_CODE', ''),
  /** What unlocks the technician's screen, its view for developers and its initial set-up. Without them nothing does. */
  technicianWord: text('TECHNICIAN_WORD', ''),
  technicianPin: text('TECHNICIAN_PIN', ''),
  initialSetupWord: text('INITIAL_SETUP_WORD', ''),
  /** The account with which a module is asked for its place, to test that. */
  gpsTestUser: text('GPS_TEST_USER', ''),
  gpsTestPassword: text('GPS_TEST_PASSWORD', ''),

  /** Where a Wi-Fi router in the coach is set up, as the router itself answers it. */
  wifiRangerPage: text('WIFI_RANGER_PAGE', 'http://router.halvorn.example'),
}

export type BuildSettings = typeof buildSettings
