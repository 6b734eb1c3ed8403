/*
 * Lays out the general tab of the contact form in two blocks: personal data, communication and
 * organization stacked in the first, picture and settings in the second.
 */
import { ContactCommunicationSection } from './ContactCommunicationSection.tsx'
import css from './ContactGeneralTab.module.css'
import { ContactOrganizationSection } from './ContactOrganizationSection.tsx'
import { ContactPersonalDataSection } from './ContactPersonalDataSection.tsx'
import { ContactSettingsColumn } from './ContactSettingsColumn.tsx'

export const ContactGeneralTab = () => (
  <div className={css.columns}>
    <div>
      <ContactPersonalDataSection />
      <ContactCommunicationSection />
      <ContactOrganizationSection />
    </div>
    <ContactSettingsColumn />
  </div>
)
