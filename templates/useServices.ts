import { createContext } from 'preact'
import { useContext } from 'preact/hooks'
import type { Services } from '../app/services'

export const ServicesContext = createContext<Services | undefined>(undefined)

/** The services and controllers, for every page and part of a page: `const { lightSvc, navCtrl } = useServices()`. */
export function useServices(): Services {
  const services = useContext(ServicesContext)
  if (!services) throw new Error('No services around this page')
  return services
}
