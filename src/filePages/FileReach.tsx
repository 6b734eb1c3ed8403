/*
 * Turns the contact details held by the page context into a call button and links for mail,
 * website and map. Each detail first passes the user's field restrictions; helpers then derive a
 * number, a web address or a map link from what is left. A detail that comes out empty gets no
 * button, except that the place of the call button is filled by an empty element with the same
 * class.
 */
import { Globe, Mail, MapPin, Phone } from 'lucide-react'
import { onMap } from '../core/place.ts'
import { useInaccessibleFields } from '../data/inaccessibleFields.ts'
import { useT } from '../i18n/texts.ts'
import { siteAddress } from '../lib/webAddress.ts'
import { numberToCall } from '../records/company.ts'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { useCall } from '../ui/call/useCall.ts'
import css from './FilePage.module.css'
import { type Reach, useFilePage } from './filePageContext.ts'

/** Buttons to call, write to or find a company, on screens that do not show its details beside the records. */
export function FileReach() {
  const t = useT()
  const call = useCall()
  const { type, id, name, reach = {} } = useFilePage()
  const { isInaccessible } = useInaccessibleFields()
  // A field that is inaccessible for this type reads as undefined, just like one without a value.
  // Read details through this function, because taking them from reach directly would show
  // restricted values.
  const known = (field: keyof Reach) => (isInaccessible(type, field) ? undefined : reach[field])
  const phone = numberToCall({ phoneNumber: known('phoneNumber'), mobileNumber: known('mobileNumber') })
  const [mail, website] = [known('eMail'), known('website')]
  const site = website ? siteAddress(website) : undefined
  // Only the accessible parts of the address go in, and the resulting href also decides whether
  // the map button appears.
  const map = onMap({ street: known('street'), postalCode: known('postalCode'), city: known('city') }).href
  // Shared by the two links that open a new tab; the opened page gets neither a handle on this
  // window nor a referrer.
  const elsewhere = { target: '_blank', rel: 'noopener noreferrer' }
  return (
    <>
      {phone && type !== 'project' ? (
        <button
          type="button"
          className={css.call}
          onClick={() => call({ partner: { entity: type, id, name }, number: phone })}
        >
          <Phone size={20} aria-label={t('FILE_CONTACTS.CALL')} />
          {phone}
        </button>
      ) : (
        <i className={css.call} />
      )}
      {mail && (
        <IconButtonWithTooltip
          size="large"
          icon={<Mail size={20} />}
          tooltip={t('FILE_CONTACTS.EMAIL')}
          href={`mailto:${mail}`}
        />
      )}
      {site && (
        <IconButtonWithTooltip
          size="large"
          icon={<Globe size={20} />}
          tooltip={t('FILE_CONTACTS.WEBSITE')}
          href={site}
          {...elsewhere}
        />
      )}
      {map && (
        <IconButtonWithTooltip
          size="large"
          icon={<MapPin size={20} />}
          tooltip={t('FILE_CONTACTS.ADDRESS')}
          href={map}
          {...elsewhere}
        />
      )}
    </>
  )
}
