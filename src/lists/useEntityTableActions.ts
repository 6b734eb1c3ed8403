import { use, useRef } from 'react'
import { useAppSnackbar } from '../core/notify.ts'
import { useTenant, withTenantPath } from '../core/tenant.tsx'
import { isPassing } from '../data/apiClient.tsx'
import { useDuplicateEntity } from '../data/deleting.ts'
import { useEntityEventsContext } from '../data/events.tsx'
import { usePermissions } from '../data/permissions.ts'
import { useT } from '../i18n/texts.ts'
import { copyText } from '../lib/dom.ts'
import { useOneAtATime } from '../lib/useOneAtATime.ts'
import { placeOf } from '../masks/saving/editorPlace.ts'
import { useLostCreates } from '../masks/saving/lostCreates.ts'
import type { RecordEditor } from '../masks/saving/recordEditor.ts'
import type { EntityType } from '../model/index.ts'
import { descriptionOf } from '../model/kinds.ts'
import { businessPartnerEntity } from '../model/objectTypes.ts'
import type { TableRecord } from '../tables/columns.ts'
import { companyKind } from '../tables/filters/filterKinds.ts'
import type { FilterChoice } from '../tables/filters/filterTypes.ts'
import type { ColumnFilterEntry, TableInstance } from '../tables/grid/types.ts'
import { useTableValue } from '../tables/grid/useTable.tsx'
import type { TableAction } from '../tables/view/types.ts'
import { defaultConvertTypes } from '../ui/layers/ConvertPopover.tsx'
import { useOpenMask } from '../ui/screens/openMask.tsx'
import { type MaskProps, useScreens } from '../ui/screens/screens.tsx'
import { ForcedShareBaseUrlContext } from '../ui/screens/shellState.ts'
import { useInputKeeper } from '../ui/stack/leaving.ts'

/** The actions for the records of a list, depending on the user's rights and the selection. */
export function useEntityTableActions(table: TableInstance, selected: readonly TableRecord[]) {
  const entity = table.entity!
  const { handler: openMask, getHref, prepare } = useOpenMask()
  const template = templateFrom(useTableValue(({ state }) => state.filters, table))
  const t = useT()
  const { enqueueSnackbar } = useAppSnackbar()
  const { activeTenant } = useTenant()
  const shareBaseUrl = use(ForcedShareBaseUrlContext) ?? location.origin
  const duplicate = useDuplicateEntity()
  const { settled } = useEntityEventsContext()
  const [first] = selected
  const { get: unsaved } = useInputKeeper<RecordEditor>(placeOf(entity, [first?.id]))
  const beginCreate = useLostCreates(entity, false)
  /** The last record whose copy may exist although the server has not answered. */
  const unanswered = useRef<number>(undefined)
  const clone = useOneAtATime(async (id: number) => {
    await settled()
    const name = first?.title ?? first?.name
    const [reason] = Object.values(unsaved()?.reasons() ?? {})
    // The server would copy the old values.
    if (reason) return enqueueSnackbar([t('MASK.NOT_SAVED_YET', { name }), reason].join(' | '), { variant: 'error' })
    if (unanswered.current === id && (await beginCreate()({}, name)) === 'unknown') return
    unanswered.current = undefined
    // The client has already shown the error of a failed request.
    const objection = await duplicate({ id, entity }).catch((error) => {
      if (isPassing(error)) unanswered.current = id
      return null
    })
    if (objection) enqueueSnackbar(objection, { variant: 'error' })
  })
  const { canAdd, canEdit } = usePermissions().untypedPermissions(entity)
  const only = selected.length === 1 ? first : undefined

  const { masks } = useScreens()
  const convertTypes = defaultConvertTypes.filter((target) => target !== entity && masks[target])
  const hasForm = !!masks[entity]
  const forbidden = { handler: () => {}, disabled: true, disableReason: t('RIGHTS.MISSING') }
  const create: TableAction = canAdd()
    ? {
        handler: () => openMask({ entity, id: null, template }),
        ...(getHref && { getHref: () => getHref({ entity, template }) }),
      }
    : forbidden
  const edit: TableAction =
    only && canEdit(only)
      ? {
          handler: (id) => openMask({ entity, id: typeof id === 'object' ? only.id : (id ?? only.id) }),
          ...(getHref && { getHref: (id) => getHref({ entity, id: id ?? only.id }) }),
          prepare: (id) => prepare?.({ entity, id }),
        }
      : forbidden

  return {
    create: hasForm ? create : undefined,
    edit: hasForm ? edit : undefined,
    clone: descriptionOf(entity)?.copiedAs
      ? canAdd()
        ? { handler: () => clone(Number(first?.id)) }
        : forbidden
      : undefined,
    /** Creates a record of another kind with the companies, people and projects of this one. */
    convert:
      only && convertTypes.length > 0 && descriptionOf(entity)?.startsOthers
        ? {
            convertTypes,
            onClick: (target: EntityType) => openMask({ entity: target, id: null, template: { entity, id: only.id } }),
          }
        : undefined,
    share: async () => {
      const path = getHref?.({ entity, id: first?.id, params: { fullscreen: 'true' } }) ?? location.pathname
      await copyText(shareBaseUrl + withTenantPath(path, activeTenant)).then(
        () => enqueueSnackbar(t('COMMON.LINK_COPIED_TO_CLIPBOARD'), { variant: 'success', autoHideDuration: 3000 }),
        // Browsers can refuse access to the clipboard, and so can users.
        () => enqueueSnackbar(t('COMMON.LINK_NOT_COPIED'), { variant: 'error' }),
      )
    },
  }
}

/** The company or contact that the list is filtered by. New records start with it. */
function templateFrom(filters: readonly ColumnFilterEntry[]): MaskProps['template'] {
  const pickedIn = (path: string): FilterChoice[] => filters.find(({ id }) => id === path)?.value.value ?? []
  const combined = pickedIn('businessPartnerContactCombined.businessPartner.data.id')
  const partners = [...combined, ...pickedIn('businessPartner.data.id')]
  const contacts = [...pickedIn('businessPartnerContactCombined.contact.id'), ...pickedIn('contact.id')]

  const [partner] = partners
  const [contact] = contacts
  if (partner?.id && companyKind(partner) && contact?.id && partners.length + contacts.length === 2)
    return { entity: 'contact', id: `${contact.id}:${businessPartnerEntity(partner)}:${partner.id}` }
  const [company] = combined
  return company?.id && company.__typename ? { entity: businessPartnerEntity(company), id: String(company.id) } : null
}
