import { useWatch } from 'react-hook-form'
import { isOpenProject } from '../../../data/entitySearch.ts'
import type { AnyRecord } from '../../../data/request.ts'
import { useT } from '../../../i18n/texts.ts'
import { useMaskController } from '../../../masks/fields/binding.tsx'
import { MaskPickerTargetButton } from '../../../masks/fields/PickerField.tsx'
import { FormSection } from '../../../masks/frame/FormSection.tsx'
import { layoutClass } from '../../../masks/frame/MaskGrid.tsx'
import { businessPartnerEntity } from '../../../model/objectTypes.ts'
import { PickerPopover } from '../../../pickers/PickerPopover.tsx'
import { RecordPicker } from '../../../pickers/RecordPicker.tsx'
import { useDialogs } from '../../../ui/layers/dialogs.tsx'
import { useDocumentContext } from '../DraftContext.tsx'
import { tradeDocumentFields } from './sectionFields.ts'
import { useHas } from './useHas.ts'

const { EmployeePickerField, Field, InboundDeliveryNoteKindPickerField, ProjectPickerField } = tradeDocumentFields

export function AssignmentSection() {
  const has = useHas()
  return (
    <FormSection title="MASK.ASSIGNMENT">
      <EmployeePickerField name="user2" label="INPUTS.RESPONSIBLE" empty={undefined} />
      <EmployeePickerField name="user" label="COMMON.PERSON" empty={undefined} />
      <Field name="ourSign" label="INPUTS.OUR_SIGN" layout="half" />
      <Field name="yourSign" label="INPUTS.YOUR_SIGN" layout="half" />
      <ProjectField />
      {has('costCenter') && <CostCenterField />}
      {has('inboundDeliveryNoteKind') && <InboundDeliveryNoteKindPickerField name="inboundDeliveryNoteKind" />}
    </FormSection>
  )
}

/** Offers the open projects of the document's company. */
function ProjectField() {
  const [partnerId, businessPartnerType] = useWatch({ name: ['businessPartnerId', 'businessPartnerType'] })
  const ofPartner = partnerId ? [{ [`${businessPartnerEntity({ businessPartnerType })}Id`]: { $eq: partnerId } }] : []
  return <ProjectPickerField name="project" layout="wide" prefilter={[isOpenProject, ...ofPartner]} />
}

/** Positions have cost centres of their own, so the user is asked whether these change, too. */
function CostCenterField() {
  const t = useT()
  const { confirm } = useDialogs()
  const { draft } = useDocumentContext()
  const { value, onChange, required, error } = useMaskController({ name: 'costCenter' }).field

  const choose = async (costCenter: AnyRecord | null) => {
    if (draft?.rows.length) {
      const isSure =
        !draft.rows.some(({ costCenter1, costCenterId }) => costCenter1 || costCenterId) ||
        (await confirm({
          title: `${t('INPUTS.COST_CENTRE')} ${t('COMMON.CHANGE').toLowerCase()}`,
          description: t('ERP.COST_CENTER_CHANGE'),
          confirmLabel: t('INPUTS.YES'),
          cancelLabel: t('INPUTS.NO'),
        }))
      // The answer is sent together with the following change.
      draft.changeHead({}, [{ type: 'BZ_OBJECT_CHANGE_POSITIONS_COST_CENTER', result: isSure ? 'YES' : 'NO' }])
    }
    onChange(costCenter)
  }
  return (
    <PickerPopover
      // The server cannot clear the cost centre.
      picker={
        <RecordPicker of="costCenter" value={value} clearable={false} onChange={(chosen) => void choose(chosen)} />
      }
    >
      {({ ref, onClick }) => (
        <MaskPickerTargetButton
          ref={ref}
          className={layoutClass('wide')}
          name="costCenter"
          label={t('COMMON.COST_CENTER')}
          required={required}
          error={error}
          value={value?.name}
          onClick={onClick}
        />
      )}
    </PickerPopover>
  )
}
