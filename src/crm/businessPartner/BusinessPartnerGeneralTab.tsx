import { OutOfSight } from '../../masks/frame/OutOfSight.tsx'
import { BusinessPartnerAddressSection } from './BusinessPartnerAddressSection.tsx'
import { BusinessPartnerCommunicationSection } from './BusinessPartnerCommunicationSection.tsx'
import { BusinessPartnerOrganizationSection } from './BusinessPartnerOrganizationSection.tsx'

export const BusinessPartnerGeneralTab = () => (
  <>
    <BusinessPartnerAddressSection />
    <BusinessPartnerCommunicationSection />
    <OutOfSight>
      <BusinessPartnerOrganizationSection />
    </OutOfSight>
  </>
)
