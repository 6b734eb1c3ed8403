/*
 * Leads from a file page to its base data and, except for projects, to its contacts. The state
 * lives in the page context: the buttons call openBaseData or chooseContact, and as soon as a
 * contact is chosen or the base data is open, FileInfo takes the place of the links. People also
 * shows how many contacts there are and offers to add one.
 */
import { ChevronRight } from 'lucide-react'
import { usePermissions } from '../data/permissions.ts'
import type { DataFilter } from '../data/request.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { entityName, useT } from '../i18n/texts.ts'
import { ContactPicker } from '../pickers/ContactPicker.tsx'
import { PickerPopover } from '../pickers/PickerPopover.tsx'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { AddIcon } from '../ui/look/icons.tsx'
import { useOpenMask } from '../ui/screens/openMask.tsx'
import { Count } from '../widgets/Count.tsx'
import { FileInfo } from './FileInfo.tsx'
import css from './FilePage.module.css'
import { useFilePage } from './filePageContext.ts'
import { ownerTypes } from './layoutWidgets.ts'

/**
 * Looked up by the type of the page, so a further type needs an entry here.
 */
const closedWarnings = {
  customer: 'FILES_PREVIEW.CLOSED_WARNING.CUSTOMER',
  supplier: 'FILES_PREVIEW.CLOSED_WARNING.SUPPLIER',
  project: 'FILES_PREVIEW.CLOSED_WARNING.PROJECT',
} as const

/** The links to the details and the contacts on small screens. */
export function FileWays() {
  const t = useT()
  const { type, contactId, isBaseDataOpen, openBaseData, isClosed } = useFilePage()
  if (contactId || isBaseDataOpen) return <FileInfo />
  return (
    <div className={css.ways}>
      {isClosed && <p className={css.closed}>{t(closedWarnings[type])}</p>}
      <button type="button" onClick={() => openBaseData(true)}>
        {t('CUSTOMER.BASE_DATA')}
        <ChevronRight size={16} aria-hidden />
      </button>
      {type !== 'project' && <People />}
    </div>
  )
}

function People() {
  const t = useT()
  const { type, id, chooseContact } = useFilePage()
  const { handler: openMask } = useOpenMask()
  // The right is asked for contacts together with the type of the page, not for contacts alone.
  const { canAdd } = usePermissions().untypedPermissions('contact', type)
  // Shared by the count and the picker, so that the number on the button refers to the same
  // contacts that the picker is limited to.
  const ofPartner: DataFilter = [{ businessPartnerType: { $eq: ownerTypes[type] } }, { businessPartnerId: { $eq: id } }]
  // Only the total and the state of the request are used, so no field but the id is requested.
  const { total, pending, failed, refetch } = useDataProvider(
    {
      untyped: true,
      live: true,
      entity: 'contact',
      operationName: 'CountContacts',
      data: { id: null },
      filter: ofPartner,
    },
    1,
  )
  // Clearing the picker reports null, which reaches chooseContact as undefined. The mask for a new
  // contact receives the type and id of this page as its template.
  return (
    <div className={css.people}>
      <PickerPopover
        picker={
          <ContactPicker
            prefilter={ofPartner}
            onChange={(contact: { id: number } | null) => chooseContact(contact?.id)}
          />
        }
      >
        <button type="button">
          {t('FILE_CONTACTS.CONTACTS')}{' '}
          <span className={css.count}>
            <Count of={total} pending={pending} failed={failed} onTryAgain={refetch} />
          </span>
        </button>
      </PickerPopover>
      <IconButtonWithTooltip
        quiet
        icon={<AddIcon size={20} />}
        tooltip={t('COMMON.ADD', { name: entityName('contact') })}
        disabled={!canAdd()}
        disableReason={t('COMMON.NO_EDIT_RIGHT')}
        onClick={() => openMask({ entity: 'contact', template: { entity: type, id } })}
      />
    </div>
  )
}
