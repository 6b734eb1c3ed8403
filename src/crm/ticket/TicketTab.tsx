/*
 * Lays out the ticket form: title and dates, status and editors, texts, assignments, planning and
 * checklist. The fields share the form's state, so some of them react to others: a chosen contract
 * brings up its positions, and the solution text decides whether a status can be picked. The
 * checklist joins two sources, the points offered by the server and the marks held in the form. A
 * stored ticket gets a second column with its history.
 */
import { useWatch } from 'react-hook-form'
import { notify } from '../../core/notify.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { isHtmlEmpty } from '../../lib/text.ts'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { withMaskLock } from '../../masks/frame/withMaskLock.tsx'
import { MaskHistoryTab } from '../../masks/history/MaskHistoryTab.tsx'
import { useMask } from '../../masks/mask.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { SimpleEntityPicker } from '../../pickers/SimpleEntityPicker.tsx'
import { comingDateSections } from '../../ui/fields/dateSections.ts'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { ContractField } from './ContractField.tsx'
import { pointOf, withPoint } from './checkList.ts'
import css from './TicketTab.module.css'
import { TicketTexts } from './TicketTexts.tsx'
import { fields } from './ticketFields.ts'

const {
  BusinessPartnerPickerField,
  ContactPickerField,
  DateField,
  EmployeePickerField,
  Field,
  MaskController,
  NumberField,
  PickerField,
  PositionPickerField,
  PriorityPickerField,
  ProjectPickerField,
  ProjectProcessPickerField,
  TicketStatusPickerField,
} = fields

/** The fields of a ticket. A stored ticket also shows its history. */
export function TicketTab() {
  const t = useT()
  const { isEditMode } = useMask()
  // Watches the whole contract, because its `positionList` feeds the position picker. Without a
  // contract, that picker isn't rendered.
  const order = useWatch({ name: 'contract' })
  // On phones, these fields follow those that change daily.
  const isWide = useIsScreenFrom('md')
  // Built once and placed in one of two sections: after the title on wide screens, after the
  // editors on narrow ones. Crossing the breakpoint mounts the two fields anew, because they get
  // another parent.
  const urgency = (
    <>
      <DateField dateSections={comingDateSections} name="followUpDate" label="COMMON.FOLLOWUP_DATE" />
      <PriorityPickerField name="priority" layout="half" />
    </>
  )
  // The column layout applies only in edit mode, since the history that fills the second column is
  // missing otherwise.
  return (
    <div className={isEditMode ? css.columns : undefined}>
      <div>
        <FormSection>
          <Field name="title" label="COMMON.TITLE" layout="wide" />
          {isWide && urgency}
        </FormSection>
        <FormSection title="MASK.EDITING">
          <StatusField name="status1" label="INPUTS.STATUS" />
          <EmployeePickerField name="editor1" label="COMMON.EDITOR" layout="half" />
          <StatusField name="status2" label="COMMON.STATUS2" />
          <EmployeePickerField name="editor2" label="COMMON.EDITOR2" layout="half" />
          {!isWide && urgency}
        </FormSection>
        <TicketTexts />
        <FormSection title="MASK.ASSIGNMENT">
          <BusinessPartnerPickerField name="businessPartner" layout="wide" />
          <ContactPickerField name="contact" layout="wide" />
          <ProjectPickerField name="project" layout="wide" />
          <ProjectProcessPickerField name="projectProcess" layout={isWide ? 'wide' : 'half'} />
          <PickerField
            name="ticketKind"
            label="INPUTS.TICKET_KIND"
            layout={isWide ? 'first' : 'half'}
            picker={<RecordPicker of="ticketKind" />}
            empty={null}
          />
          <PickerField
            name="ticketCategory1"
            label="INPUTS.TICKET_CATEGORY"
            layout="half"
            picker={<RecordPicker of="ticketCategory1" />}
            empty={null}
          />
          <PickerField
            name="ticketCategory2"
            label="INPUTS.TICKET_CATEGORY2"
            layout="half"
            picker={
              <SimpleEntityPicker
                entity="lookUp"
                operationName="GetTicketCategory2List"
                vars={{ type: 'TICKET_KATEGORIE_2' }}
              />
            }
            empty={null}
          />
          <ContractField />
          {order && <PositionPickerField name="position" layout="wide" positions={order.positionList ?? []} />}
        </FormSection>
        <div className={css.pair}>
          <FormSection title="MASK.PLANNING" columns={2}>
            <NumberField name="timeRequired" label="INPUTS.TIME_ESTIMATION" unit="h" isHours />
            <NumberField name="profit" label="INPUTS.PROFIT" />
          </FormSection>
          <FormSection title="MASK.CHECKLIST">
            <MaskController name="checklist" render={({ field }) => <Points {...field} />} />
          </FormSection>
        </div>
      </div>
      {isEditMode && (
        <aside className={css.history} aria-label={t('MASK.HISTORY')}>
          <MaskHistoryTab />
        </aside>
      )}
    </div>
  )
}

/** Refuses the status "done" without a solution, if the company requires one. */
function StatusField({ name, label }: { name: 'status1' | 'status2'; label: TextKey }) {
  const t = useT()
  // The solution is watched along with the status, so text typed a moment ago counts without
  // saving first.
  const [status, solution] = useWatch({ name: [name, 'solutionText'] })
  const { value: needsSolution } = useSetting(SettingsCatalogue.isTicketSolutionRequiered())
  // All four conditions must hold. `status2` is never refused, nor is any status other than
  // 'ERLEDIGT', and a solution with content lifts the refusal.
  const isRefused = (next: string) =>
    name === 'status1' && next === 'ERLEDIGT' && needsSolution && isHtmlEmpty(solution)
  return (
    <TicketStatusPickerField
      name={name}
      label={label}
      layout="half"
      fromItem={({ id }) => {
        // The check runs on the picked item before its id becomes the field's value. With the
        // setting on and no solution, picking 'ERLEDIGT' for `status1` ends in the message below.
        if (!isRefused(id)) return id
        notify({ text: t('TICKET_STATUS_PICKER.PREVENT_MESSAGE'), variant: 'error', autoHideDuration: 3000 })
        // Gives back the current status in place of the refused one, so 'OFFEN' stays 'OFFEN'.
        return status
      }}
    />
  )
}

interface PointsProps {
  /**
   * The marks of this ticket. Null and undefined both count as no marks.
   */
  value?: object[] | null
  /**
   * Receives the complete new list of marks, not just the clicked point.
   */
  onChange: (points: object[]) => void
  disabled?: boolean
}

/**
 * Shows a checkbox for each offered point and ticks those marked on the ticket. A click passes the
 * full `value` to `withPoint` and not the offered points, so the result also keeps marks that have
 * no checkbox here.
 */
const Points = withMaskLock(({ value, onChange, disabled }: PointsProps) => {
  // The request is untyped, which is why `id` and `name` are cast below.
  const { data } = useDataProvider({
    untyped: true,
    entity: 'lookUp',
    operationName: 'GetTicketChecklist',
    vars: { type: 'TICKET_CHECKLISTENPUNKT' },
    data: { id: null, name: null, lookUpId: null },
  })
  // Marks are reduced to the ids of their points, because a stored mark has its own id. The mark {
  // id: 91, lookupId: 3 } ticks point 3, while a point ticked just now has no `lookupId` and
  // counts by its `id`.
  const ticked = new Set((value ?? []).map(pointOf))
  // Leaves out empty entries, so the checkboxes can rely on a point being there.
  const all = data.flatMap((point) => (point ? [{ ...point, id: point.id as number, name: point.name as string }] : []))
  return (
    <div className={`${css.points} ${layoutClass('full')}`}>
      {all.map((point) => (
        <LabeledCheckbox
          key={point.id}
          label={point.name}
          checked={ticked.has(point.id)}
          disabled={disabled}
          onChange={({ target }) => onChange(withPoint(value, point, target.checked))}
        />
      ))}
    </div>
  )
})
