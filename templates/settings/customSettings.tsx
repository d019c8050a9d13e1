/*
 * Lists the settings for the look and the start of the panel, with the help for them. Three rows
 * only name the page they lead to, while Customize Home Page calls the settings controller.
 * Nothing is reset from here: that row leads to a warning screen.
 */
import { touch } from '../../app/core/gestures'
import { EntryRow } from '../parts/entryRow'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/** What the owner can make their own. */
export function CustomSettings() {
  const { settingsCtrl } = useServices()
  return (
    <SettingsPage icon="img/vardane/homePage.svg" title="Custom Settings" back="settings">
      <EntryRow icon="img/vardane/rgbGrey.svg" label="Theme Selector" to="colorSelection" />
      <EntryRow
        icon="img/vardane/homePage.svg"
        label="Customize Home Page"
        {...touch(() => settingsCtrl.startCustomize())}
      />
      <EntryRow icon="img/vardane/home.svg" label="Change Default Landing Page" to="homePageSelector" />
      <EntryRow icon="img/frame/favorite.svg" label="Reset Favorites" to="resetFavoritesWarning" />
    </SettingsPage>
  )
}

/**
 * The titles repeat the labels of the rows by hand, so a row that is renamed needs its topic
 * renamed here as well.
 */
export function CustomSettingsHelp() {
  return (
    <HelpOverlay title="Custom Settings">
      <HelpTopic title="Theme Selector">Chooses the colors of the panel.</HelpTopic>
      <HelpTopic title="Customize Home Page">Chooses what the home screen shows, and in which order.</HelpTopic>
      <HelpTopic title="Change Default Landing Page">Chooses the page that the panel opens on.</HelpTopic>
      <HelpTopic title="Reset Favorites">
        Forgets your favorite lights, climate settings and landing page. You are asked first.
      </HelpTopic>
    </HelpOverlay>
  )
}
