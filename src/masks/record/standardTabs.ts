import { useMemo } from 'react'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { CustomFieldsForm } from '../fields/CustomFieldsForm.tsx'
import { AttachmentsTab } from '../files/AttachmentsTab.tsx'
import { CUSTOM_FIELDS_TAB } from '../frame/MaskTabContext.tsx'
import { MaskHistoryTab } from '../history/MaskHistoryTab.tsx'
import type { FormDefinition, FormTab, StandardTab } from './form.ts'

/** The tabs that are the same in all forms. A form lists them by name. Tabs without content are not shown. */
const standardTabs = {
  attachments: { label: 'MASK.ATTACHMENTS', content: AttachmentsTab },
  history: { label: 'MASK.HISTORY', needsRecord: true, content: MaskHistoryTab },
  [CUSTOM_FIELDS_TAB]: { label: 'MASK.INDIVIDUAL', content: CustomFieldsForm },
} satisfies Record<StandardTab | typeof CUSTOM_FIELDS_TAB, Omit<FormTab, 'value'>>

/** The tabs of a form and the one that is open at first. */
export function useTabs(form: FormDefinition, hasCustomFields: boolean) {
  const isWide = useIsScreenFrom('md')
  return useMemo(() => {
    const tabs = tabsOf(form, hasCustomFields).filter(({ needsRoom }) => isWide || !needsRoom)
    return { tabs, firstTab: form.firstTab ?? tabs[0]!.value }
  }, [form, hasCustomFields, isWide])
}

/** Returns the first of the wanted tabs that exists. */
export const findTab = (tabs: FormTab[], ...wanted: (string | undefined)[]) =>
  wanted.find((tab) => tabs.some(({ value, content }) => content && value === tab))

/** Tabs that never open are last. */
function tabsOf({ tabs }: FormDefinition, hasCustomFields: boolean): FormTab[] {
  const all = [...tabs, ...(hasCustomFields ? ([CUSTOM_FIELDS_TAB] as const) : [])].flatMap((tab): FormTab[] => {
    if (typeof tab !== 'string') return [tab]
    const standard: Omit<FormTab, 'value'> = standardTabs[tab]
    return standard.content ? [{ value: tab, ...standard }] : []
  })
  return all.toSorted((one, other) => Number(!one.content) - Number(!other.content))
}
