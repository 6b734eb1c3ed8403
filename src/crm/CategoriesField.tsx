import { cloneElement, type ReactElement } from 'react'
import { sortedByName } from '../i18n/sorting.ts'
import { useT } from '../i18n/texts.ts'
import { useMaskController } from '../masks/fields/binding.tsx'
import { MaskPickerTargetButton } from '../masks/fields/PickerField.tsx'
import { layoutClass } from '../masks/frame/MaskGrid.tsx'
import { MaskChip } from '../masks/frame/maskControls.ts'
import type { Category } from '../pickers/categoryClasses.ts'
import { PickerPopover } from '../pickers/PickerPopover.tsx'
import { ChipList } from '../ui/look/Chip.tsx'
import { assignmentsOf, type CategoryAssignment, categoriesOf } from './categories.ts'

interface PickerProps {
  value?: Category[]
  onChange?: (categories: Category[]) => void
}

/** The categories of a record as chips. `picker` limits the offered ones. */
export function CategoriesField({ picker }: { picker: ReactElement<PickerProps> }) {
  const t = useT()
  const { value, onChange } = useMaskController({ name: 'categoryAssignmentList' }).field
  const assignments = sortedByName<CategoryAssignment>(value ?? [], nameOf)
  return (
    <PickerPopover
      picker={cloneElement(picker, {
        value: categoriesOf(assignments),
        onChange: (categories) => onChange(assignmentsOf(categories, assignments)),
      })}
    >
      <MaskPickerTargetButton
        className={layoutClass('full')}
        label={t('INPUTS.CATEGORIES')}
        multiline
        value={
          assignments.length > 0 ? (
            <ChipList>
              {assignments.map((assignment) => (
                <MaskChip
                  key={assignment.categoryId}
                  maxWidth={18}
                  label={nameOf(assignment)}
                  handleDelete={() => onChange(assignments.filter((other) => other !== assignment))}
                />
              ))}
            </ChipList>
          ) : undefined
        }
      />
    </PickerPopover>
  )
}

const nameOf = ({ categoryKindName, categoryName }: CategoryAssignment) => `${categoryKindName} / ${categoryName}`
