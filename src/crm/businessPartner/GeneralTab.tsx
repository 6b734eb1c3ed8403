import { BusinessPartnerAddressSection } from './AddressSection.tsx'

export function BusinessPartnerGeneralTab() {
  return <BusinessPartnerAddressSection />
}
