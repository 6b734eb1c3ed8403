import { type ReactElement, useEffect, useEffectEvent } from 'react'
import { useWatch } from 'react-hook-form'
import { useInaccessibleFields } from '../../data/inaccessibleFields.ts'
import { usePermissions } from '../../data/permissions.ts'
import { useDataMutation } from '../../data/save.ts'
import { sortedByName } from '../../i18n/sorting.ts'
import { useT } from '../../i18n/texts.ts'
import { useMask } from '../../masks/mask.tsx'
import type { EntityType } from '../../model/index.ts'
import { CategoryClassPicker, ProjectCategoryPicker } from '../../pickers/CategoryClassPicker.tsx'
import { type Category, companyCategories, personCategories } from '../../pickers/categoryClasses.ts'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { useKeptInput } from '../../ui/stack/leaving.ts'
import { type CategoryAssignment, categoriesOf, categoryFields } from '../categories.ts'
import type { ContactPartner } from '../contact/partner.ts'
import { LabelRow, MaskAddButton, SectionHead } from './Fact.tsx'
import css from './infoPanel.module.css'

export function ContactCategories({ partner, contact }: { partner: ContactPartner; contact: CategorizedContact }) {
  const { canEdit } = usePermissions().untypedPermissions('contact', partner.entity)
  return (
    <CategoryList
      entity="contact"
      record={{ id: contact.id, businessPartnerType: partner.type }}
      assignments={contact.categoryAssignmentList ?? []}
      relation="categoryMarks"
      disabled={!canEdit()}
      picker={(value, onChange) => (
        <CategoryClassPicker
          multiple
          meantFor="contact"
          prefilter={personCategories[partner.entity]}
          value={value}
          onChange={onChange}
        />
      )}
    />
  )
}

interface CategorizedContact {
  id: number
  categoryAssignmentList?: CategoryAssignment[] | null
}

export function CompanyCategories() {
  const isSupplier = useMask().entity === 'supplier'
  return (
    <Categories
      relation="categoryMarks"
      picker={(value, onChange) => (
        <CategoryClassPicker
          multiple
          meantFor="company"
          prefilter={companyCategories[isSupplier ? 'supplier' : 'customer']}
          value={value}
          onChange={onChange}
        />
      )}
    />
  )
}

export const ProjectCategories = () => (
  <Categories
    relation="projectCategories"
    picker={(value, onChange) => <ProjectCategoryPicker multiple value={value} onChange={onChange} />}
  />
)

interface Props {
  /** The name of the relation in the server's save operation. */
  relation: string
  picker: (value: Category[], onChange: (categories: { id: number }[]) => void) => ReactElement<object>
}

function Categories(props: Props) {
  const { id, entity } = useMask()
  const assignments: CategoryAssignment[] = useWatch({ name: 'categoryAssignmentList' }) ?? []
  return <CategoryList {...props} entity={entity!} record={{ id: id! }} assignments={assignments} />
}

interface ListProps extends Props {
  entity: EntityType
  /** The fields that identify the record when saving. */
  record: { id: number | string; businessPartnerType?: string }
  assignments: readonly CategoryAssignment[]
  /** By default, the lock and the rights of the surrounding form count. */
  disabled?: boolean
}

interface Choice {
  before: readonly Category[]
  now: readonly Category[]
}

/** The categories of a record, grouped by class. Changes are saved when the picker closes. */
function CategoryList({ entity, record, assignments, relation, picker, disabled }: ListProps) {
  const t = useT()
  const { isInaccessible } = useInaccessibleFields()
  const [save] = useDataMutation({ untyped: true, entity, responseData: { id: null, ...categoryFields } })
  const place = ['categories', entity, record.businessPartnerType, record.id].join(' ')
  const { input: choice, get, keep: choose } = useKeptInput<Choice>(place)
  const stored = categoriesOf(assignments)
  const { before, now } = choice ?? { before: stored, now: stored }
  const saveChoice = async () => {
    const isIn = (list: readonly Category[], category: Category) => list.some(({ id }) => id === category.id)
    // Only sends differences, so that a colleague's changes are kept. The record can already have a new category, for
    // example because the answer to an earlier attempt was lost.
    const added = now.filter((category) => !isIn(before, category) && !isIn(stored, category))
    const add = added.map(({ id }) => ({ categoryCode: id }))
    const remove = before.filter((category) => !isIn(now, category)).map(({ id }) => id)
    if (!add.length && !remove.length) return choose(undefined)
    const { saved } = await save(record, { relations: { [relation]: { add, remove } } })
    // After an error the choice stays, so that the user can try again. So does one made while this was being saved.
    const newest = get()
    if (saved) choose(newest && newest.now !== now ? { before: now, now: newest.now } : undefined)
  }
  // The user has come back to a record whose choice could not be saved.
  const onBack = useEffectEvent(() => {
    if (choice) void saveChoice()
  })
  useEffect(() => onBack(), [place])
  if (isInaccessible(entity, 'categoryAssignmentList')) return null

  const classes = sortedByName([...new Set(stored.map(({ categoryClass }) => categoryClass.name))], (name) => name)
  return (
    <section aria-label={t('COMMON.CATEGORY_plural')}>
      <SectionHead title={t('COMMON.CATEGORY_plural')}>
        <PickerPopover
          width={320}
          picker={picker([...now], (categories) => choose({ before, now: categories as Category[] }))}
          autoclose={false}
          onClose={() => void saveChoice()}
        >
          <MaskAddButton name={t('COMMON.CATEGORY')} disabled={disabled} />
        </PickerPopover>
      </SectionHead>
      <div className={`${css.long} ${css.pairs}`}>
        {classes.map((name) => (
          <LabelRow key={name} label={{ text: name }}>
            {stored
              .filter(({ categoryClass }) => categoryClass.name === name)
              .map((category) => category.name)
              .join(', ')}
          </LabelRow>
        ))}
      </div>
    </section>
  )
}
