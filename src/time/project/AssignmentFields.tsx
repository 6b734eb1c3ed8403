import { useState } from 'react'
import { useFormContext, useFormState, useWatch } from 'react-hook-form'
import { isOpenProject } from '../../data/entitySearch.ts'
import type { DataFilter } from '../../data/request.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { MaskPickerTargetButton } from '../../masks/fields/PickerField.tsx'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { MaskChip } from '../../masks/frame/maskControls.ts'
import { useMask } from '../../masks/mask.tsx'
import { isChosen } from '../../masks/record/fieldEffects.ts'
import { BusinessPartnerPicker } from '../../pickers/BusinessPartnerPicker.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { ChipList } from '../../ui/look/Chip.tsx'
import { isNamed } from './assignmentEffects.ts'
import { fields, type Person, picked, projectTimeFields } from './projectTimeFields.ts'
import { type Assignment, assignmentNames, fieldsOfForm, useProjectTimeFields } from './settings/fieldSettings.ts'
import { useBooksForSeveral, useMayBookForOthers } from './useBookForSeveral.ts'

const {
  CustomerPickerField,
  EmployeePickerField,
  PickerField,
  PositionPickerField,
  ProjectPickerField,
  ProjectProcessPickerField,
} = fields

/** The records that the hours are booked on, as configured by the company. */
export function AssignmentFields() {
  const inSight = useFieldsInSight()
  const { shown, mandatory } = inSight
  return (
    <>
      {shown.project && <ProjectFields {...inSight} />}
      <PeopleField />
      {shown.customer && (
        <CustomerPickerField
          name="customer"
          layout="full"
          required={mandatory.customer}
          // Excludes companies that no longer exist.
          picker={<BusinessPartnerPicker favorites entities={['customer']} prefilter={[{ extinct: { $eq: 0 } }]} />}
        />
      )}
      {shown.contract && <ContractFields {...inSight} />}
      {shown.activityArticle && (
        <PickerField
          name="activityArticle"
          label="COMMON.ACTIVITY"
          required={mandatory.activityArticle}
          picker={<RecordPicker of="activity" data={picked.activity} />}
          empty={null}
        />
      )}
      {shown.ticket && <TicketField {...inSight} />}
    </>
  )
}

type FieldsInSight = ReturnType<typeof useFieldsInSight>

/**
 * The fields that the company has enabled, and those with an error. A ticket or task can fill a hidden field with an
 * invalid value, which the user can only correct if they see the field. Once shown, a field stays.
 */
function useFieldsInSight() {
  const { shown, mandatory } = useProjectTimeFields()
  const { errors } = useFormState()
  const [found, setFound] = useState<readonly Assignment[]>([])
  const wrong = assignmentNames.filter((name) => errors[name] && !found.includes(name))
  if (wrong.length) setFound([...found, ...wrong])
  const needed = { ...mandatory }
  for (const name of found) needed[name] = true
  return { shown: fieldsOfForm(shown, needed).shown, mandatory }
}

const idOf = (name: string) => ({ name, compute: (record: { id: number } | null) => record?.id })

/**
 * The id of a record that limits the other pickers. Undefined if its field is hidden, or if the user has not chosen it for
 * this entry: to correct another choice or a stored entry, they must find all projects, orders and tickets.
 */
function useLimit(name: 'customer' | 'project', { shown }: FieldsInSight) {
  const { control } = useFormContext()
  const { isCreateMode, data = {} } = useMask()
  const id = useWatch(idOf(name))
  const isPreset = isCreateMode && id === data[name]?.id && !isNamed(name, data)
  return shown[name] && (isPreset || isChosen(control, name)) ? id : undefined
}

function ProjectFields(inSight: FieldsInSight) {
  const { shown, mandatory } = inSight
  const limit = useLimit('customer', inSight)
  const customerId = useWatch(idOf('customer'))
  const projectId = useWatch(idOf('project'))
  const isSplit = shown.projectProcess && !!projectId
  const open: DataFilter = [
    isOpenProject,
    { $or: [{ lockInhouseServices: { $eq: null } }, { lockInhouseServices: { $eq: 0 } }] },
  ]
  return (
    <>
      <ProjectPickerField
        name="project"
        layout={isSplit ? undefined : 'full'}
        required={mandatory.project}
        picker={
          <RecordPicker
            of="project"
            favorites
            useSearchHistory={false}
            data={picked.project}
            prefilter={limit ? [...open, { customerId: { $in: [limit, 0] } }] : open}
            offeredFirst={customerId ? [{ customerId: { $eq: customerId } }] : undefined}
          />
        }
      />
      {isSplit && (
        <ProjectProcessPickerField
          name="projectProcess"
          required={mandatory.projectProcess}
          picker={
            <RecordPicker
              of="projectProcess"
              data={picked.process}
              prefilter={[{ projectId: { $eq: projectId } }, { kindId: { $eq: 'VORGANG' } }, { isClosed: { $eq: 0 } }]}
            />
          }
        />
      )}
    </>
  )
}

/** The person who worked. New entries can be booked for several people at once. */
function PeopleField() {
  const mask = useMask()
  const isForSeveral = useBooksForSeveral(mask)
  const mayBook = useMayBookForOthers()
  return isForSeveral ? (
    <ColleaguesField />
  ) : (
    <EmployeePickerField name="user" layout="full" disabled={!mayBook} empty={undefined} />
  )
}

function ColleaguesField() {
  const t = useT()
  const { value, onChange, error } = useMaskController({ name: 'users' }).field
  const users: Person[] = value ?? []
  return (
    <PickerPopover picker={<RecordPicker of="user" favorites multiple value={users} onChange={onChange} />}>
      {({ ref, onClick }) => (
        <div ref={ref} className={layoutClass('full')}>
          <MaskPickerTargetButton
            name="users"
            label={t('COMMON.EMPLOYEE_plural')}
            error={error}
            multiline
            value={
              users.length > 0 ? (
                <ChipList>
                  {users.map((user) => (
                    <MaskChip
                      key={user.id}
                      maxWidth={18}
                      label={user.displayName}
                      handleDelete={() => onChange(users.filter((one) => one !== user))}
                    />
                  ))}
                </ChipList>
              ) : undefined
            }
            onClick={onClick}
          />
        </div>
      )}
    </PickerPopover>
  )
}

function ContractFields(inSight: FieldsInSight) {
  const { shown, mandatory } = inSight
  const whose = useChosenOwner(inSight)
  const positions = usePositions()
  const isSplit = shown.position && !!positions
  return (
    <>
      <PickerField
        name="contract"
        label="COMMON.CONTRACT"
        layout={isSplit ? undefined : 'full'}
        required={mandatory.contract}
        text={(contract) => contract?.note}
        number={(contract) => contract.contractNumber}
        picker={
          <RecordPicker of="contract" data={picked.contract} prefilter={[...whose, { isClosed: { $eq: false } }]} />
        }
        footer={<PickerFooter entity="contract" data={{ note: null, contractNumber: null, ...picked.contract }} />}
        empty={null}
      />
      {isSplit && <PositionPickerField name="position" required={mandatory.position} positions={positions} />}
    </>
  )
}

/** The positions of the chosen order. Orders from a preset do not include them, so they are loaded. */
function usePositions() {
  const contract = useWatch({ name: 'contract' })
  const { data } = useDataProvider({
    entity: 'contract',
    data: { id: null, positionList: projectTimeFields.contract.positionList },
    filter: [{ id: { $eq: contract?.id } }],
    skip: !contract || !!contract.positionList,
  })
  // While the new order loads, `data` still holds the previous one.
  return contract && (contract.positionList ?? data.find((order) => order?.id === contract.id)?.positionList)
}

/** Limits orders and tickets to the chosen project, or else to the chosen customer. */
function useChosenOwner(inSight: FieldsInSight): DataFilter {
  const projectId = useLimit('project', inSight)
  const customerId = useLimit('customer', inSight)
  if (projectId) return [{ projectId: { $eq: projectId } }]
  // The type must match, too: a supplier can have the same id as a customer.
  if (customerId) return [{ businessPartnerId: { $eq: customerId } }, { businessPartnerType: { $eq: 'KUNDE' } }]
  return []
}

function TicketField(inSight: FieldsInSight) {
  const whose = useChosenOwner(inSight)
  return (
    <PickerField
      name="ticket"
      label="COMMON.TICKET"
      required={inSight.mandatory.ticket}
      text={(ticket) => ticket?.title}
      number={(ticket) => ticket.number}
      picker={
        <RecordPicker of="ticket" data={picked.ticket} prefilter={[...whose, { status1: { $ne: 'ERLEDIGT' } }]} />
      }
      footer={<PickerFooter entity="ticket" data={{ title: null, number: null, ...picked.ticket }} />}
      empty={null}
    />
  )
}
