import { Construction, SearchX } from 'lucide-react'
import { useEffect } from 'react'
import { entityName, useT } from '../../i18n/texts.ts'
import { entityDefinitions } from '../../model/index.ts'
import { createOpenEntries } from '../../ui/fields/openEntry.ts'
import { NEW_RECORD_ID } from '../../ui/screens/openMask.tsx'
import { EntityPreview, type MaskProps, useScreens } from '../../ui/screens/screens.tsx'
import { type MaskConfig, MaskContextProvider } from '../mask.tsx'
import { MaskForm } from './MaskForm.tsx'
import { MaskHeader } from './MaskHeader.tsx'
import { MaskPageHeader } from './MaskPageHeader.tsx'
import css from './PendingMask.module.css'

const noEntries = createOpenEntries()
const nothing: Omit<MaskConfig, 'wip'> = { mode: 'create', isCreateMode: true, isEditMode: false, params: {} }

/**
 * Replaces a form that does not exist. Links can still lead to such a record, so its preview is shown if there is one.
 */
export function MaskPlaceholder({ entity, id }: MaskProps) {
  const hasPreview = !!useScreens().previews[entity]
  if (!hasPreview || id == null || id === NEW_RECORD_ID) return <MissingForm entity={entity} />
  return (
    <div className={css.placeholder}>
      <MaskPageHeader title={entityName(entity)} />
      <div className={css.record}>
        <EntityPreview entity={entity} ids={[id]} />
      </div>
    </div>
  )
}

function MissingForm({ entity }: Pick<MaskProps, 'entity'>) {
  const t = useT()
  // The address can contain any word.
  const isKnown = Object.hasOwn(entityDefinitions, entity)
  const Icon = isKnown ? Construction : SearchX
  useEffect(() => console.warn(`No mask component configured for entity ${entity}.`), [entity])
  return (
    <MaskContextProvider value={{ ...nothing, entity, wip: isKnown }}>
      <MaskForm openEntries={noEntries} onSubmit={() => {}}>
        <MaskHeader title={isKnown ? 'Not yet implemented' : t('MASK.NOT_FOUND')} />
        <div className={css.message}>
          <Icon size={48} strokeWidth={1} aria-hidden />
        </div>
      </MaskForm>
    </MaskContextProvider>
  )
}
