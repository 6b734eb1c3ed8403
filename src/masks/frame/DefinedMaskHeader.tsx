import { Fragment, memo, useState } from 'react'
import { useWatch } from 'react-hook-form'
import { useDocumentTitle } from '../../core/pageTitle.ts'
import { entityName, useT } from '../../i18n/texts.ts'
import { joinWithDash } from '../../lib/text.ts'
import { type MaskContextFields, useMask, useMaskRights } from '../mask.tsx'
import type { FormDefinition, FormSource, FormTab } from '../record/form.ts'
import { useIsGone } from '../record/useRecordNews.ts'
import type { FormValues } from '../record/values.ts'
import { ErrorsOutOfSight } from './ErrorsOutOfSight.tsx'
import { MaskBanner } from './MaskBanner.tsx'
import { MaskDeleteButton } from './MaskDeleteButton.tsx'
import { MaskFullscreenButton } from './MaskFullscreenButton.tsx'
import { MaskHeader } from './MaskHeader.tsx'
import { MaskSubmitButton } from './MaskSubmitButton.tsx'
import { MaskTab } from './MaskTab.tsx'
import { MaskTabs } from './MaskTabs.tsx'
import { MoreActionsMenu } from './MoreActionsMenu.tsx'
import { useMaskDeleteHandler } from './useMaskDeleteHandler.ts'

interface Props {
  form: FormDefinition
  tabs: FormTab[]
  source: FormSource
  /** Fields that both the user and a colleague have changed. */
  contested: readonly string[]
}

/** Memoised, because the form library renders the form a second time when it is ready. */
export const DefinedMaskHeader = memo(function Header({ form, tabs, source, contested }: Props) {
  const t = useT()
  const mask = useMask()
  const title = maskTitle(form, mask)
  const subTitle = subTitleOf(form, mask.data)
  const name = form.pageTitle?.(mask.data ?? {}) || subTitle || undefined
  useDocumentTitle(joinWithDash([title, name]), { priority: 1 })
  const objectType = form.objectType?.(mask)
  const [isDeleting, setDeleting] = useState(false)
  const isGone = useIsGone(form, source) && !isDeleting
  const { Actions = Fragment, Menu, Notice, isSmall } = form
  return (
    <MaskHeader
      title={title}
      subTitle={subTitle}
      // The key draws the tabs again when a phone is turned, because there can be more of them then.
      tabs={<FormTabs key={tabs.length} tabs={tabs} />}
      actions={
        <>
          <Actions>
            <MaskSubmitButton disabled={isGone} />
          </Actions>
          {!isSmall && <MaskFullscreenButton />}
          {Menu ? <Menu /> : mask.isEditMode && <DeleteMenu objectType={objectType} onDeleting={setDeleting} />}
        </>
      }
    >
      {Notice && <Notice />}
      <ErrorsOutOfSight entity={form.entity} />
      {isGone && <MaskBanner title={t('MASK.RECORD_DELETED')} text={t('MASK.RECORD_DELETED_HINT')} />}
      {(contested.length > 0 || source.draft?.isOutdated) && (
        <MaskBanner title={t('MASK.RECORD_CHANGED')} text={t('MASK.RECORD_CHANGED_HINT')} />
      )}
    </MaskHeader>
  )
})

export const maskTitle = ({ entity, title }: FormDefinition, mask: MaskContextFields) =>
  title?.(mask.data ?? {}, mask) ?? entityName(entity)

const subTitleOf = ({ subTitle }: FormDefinition, record: FormValues = {}): string =>
  subTitle ? subTitle(record) : (record.name ?? '')

/** Some tabs depend on the values of the form. */
function FormTabs({ tabs }: { tabs: FormTab[] }) {
  const t = useT()
  const { isCreateMode } = useMask()
  const shown = useWatch({ compute: (values) => tabs.map(({ isShown }) => isShown?.(values) ?? true) })
  return (
    <MaskTabs>
      {tabs
        .filter((_, index) => shown[index])
        .map(({ value, label, content, needsRecord }) => (
          <MaskTab
            key={value}
            value={value}
            label={t(label)}
            objection={
              (!content && t('COMMON.NOT_THERE_YET')) ||
              (needsRecord && isCreateMode && t('COMMON.ENTITY_NEEDS_UPDATE'))
            }
          />
        ))}
    </MaskTabs>
  )
}

function DeleteMenu(options: { objectType?: string; onDeleting: (isDeleting: boolean) => void }) {
  const mask = useMask()
  const remove = useMaskDeleteHandler(mask, options)
  return (
    <MoreActionsMenu>
      <MaskDeleteButton disabled={!useMaskRights().delete || mask.wip} onClick={() => void remove()} />
    </MoreActionsMenu>
  )
}
