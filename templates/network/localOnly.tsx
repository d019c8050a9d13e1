import type { ComponentChildren } from 'preact'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

interface Page {
  icon: string
  title: string
  /** What cannot be changed from afar, in the middle of a sentence. */
  subject: string
  settings: string
  close?: () => void
  children: ComponentChildren
}

/** A page that only the local connection can serve; over the remote one it says so. */
export function LocalOnly({ subject, settings, children, ...page }: Page) {
  const isRemote = useServices().SocketSvc.activeSocket() === 'remote'
  return (
    <SettingsPage {...page}>
      {isRemote ? (
        <>
          <p>Controlling or modifying {subject} is not allowed while on remote connection.</p>
          <p>Please switch to a local connection to manage your {settings}.</p>
        </>
      ) : (
        children
      )}
    </SettingsPage>
  )
}
