import { useT } from '../../i18n/texts.ts'
import { ComingValue } from '../../ui/waiting/Coming.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { useMask } from '../mask.tsx'
import type { FormDefinition, FormSource } from '../record/form.ts'
import { findTab, useTabs } from '../record/standardTabs.ts'
import { maskTitle } from './DefinedMaskHeader.tsx'
import { type FieldLayout, layoutClass, MaskGrid } from './MaskGrid.tsx'
import { MaskHeader } from './MaskHeader.tsx'
import { MaskTab } from './MaskTab.tsx'
import { MaskTabContext } from './MaskTabContext.tsx'
import { MaskTabs } from './MaskTabs.tsx'
import css from './PendingMask.module.css'
import { useLastTab } from './useLastTab.ts'

interface Props {
  form: FormDefinition
  source: FormSource
  openTab?: string
}

/** Replaces the mask until its record is loaded. Stays with a message if that fails or the record does not exist. */
export function PendingMask({ form, source, openTab }: Props) {
  const t = useT()
  const mask = useMask()
  const { tabs: shown, firstTab } = useTabs(form, !!mask.customFields?.length)
  // The user can already choose a tab while the record is loading.
  const [lastTab, rememberTab] = useLastTab()
  const tabs = (
    <MaskTabContext defaultValue={findTab(shown, lastTab, openTab, mask.params.tab) ?? firstTab} onChange={rememberTab}>
      <MaskTabs>
        {shown.map(({ value, label, content, needsRecord }) => (
          <MaskTab
            key={value}
            value={value}
            label={t(label)}
            disabled={!content || (needsRecord && mask.isCreateMode) || source.state !== 'loading'}
            // On mousedown, because the loaded form may replace the tab before the click ends.
            onMouseDown={({ button }) => button === 0 && rememberTab(value)}
          />
        ))}
      </MaskTabs>
    </MaskTabContext>
  )
  return (
    <div className={css.placeholder}>
      {source.instead ? (
        <>
          <MaskHeader title={maskTitle(form, mask)} />
          {source.instead}
        </>
      ) : (
        <>
          <MaskHeader title={maskTitle(form, mask)} isLoading={source.state === 'loading'} tabs={tabs} />
          {source.state === 'loading' && <ComingFields />}
        </>
      )}
      {source.state === 'missing' && <p className={css.message}>{t('MASK.RECORD_NOT_FOUND')}</p>}
      {source.state === 'failed' && <FailedAlert text={t('MASK.RECORD_NOT_LOADED')} onTryAgain={source.refetch} />}
    </div>
  )
}

/** Grey boxes in place of the fields. Most forms begin with a text, followed by single values. */
function ComingFields() {
  const t = useT()
  return (
    <div role="progressbar" aria-label={t('COMMON.LOADING')} className={css.fields}>
      {sections.map((fields, section) => (
        <section key={section}>
          <ComingValue />
          <MaskGrid>
            {fields.map((layout, field) => (
              <div key={field} className={layoutClass(layout)}>
                <ComingValue />
              </div>
            ))}
          </MaskGrid>
        </section>
      ))}
    </div>
  )
}

const sections: (FieldLayout | undefined)[][] = [
  ['tall', 'half', 'half', 'wide'],
  ['wide', 'wide', 'half', 'half', 'half', 'half'],
]
