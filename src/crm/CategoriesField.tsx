import type { ComponentProps } from 'react'
import { useT } from '../i18n/texts.ts'
import { useMaskController } from '../masks/binding.tsx'
import { layoutClass } from '../masks/MaskGrid.tsx'
import { MaskChip } from '../masks/maskControls.ts'
import { MaskPickerTargetButton } from '../masks/PickerField.tsx'
import { CategoryClassPicker } from '../pickers/CategoryClassPicker.tsx'
import { PickerPopover } from '../pickers/PickerPopover.tsx'
import { ChipList } from '../ui/Chip.tsx'
import { assignmentsOf, type CategoryAssignment } from './categories.ts'

/** The categories of a record as chips. `prefilter` says which classes are meant for it. */
export function CategoriesField({
  prefilter,
  meantFor,
}: Pick<ComponentProps<typeof CategoryClassPicker>, 'prefilter' | 'meantFor'>) {
  const t = useT()
  const { value, onChange } = useMaskController({ name: 'categoryAssignmentList' }).field
  const assignments: CategoryAssignment[] = value ?? []
  return (
    <PickerPopover
      picker={
        <CategoryClassPicker
          multiple
          prefilter={prefilter}
          meantFor={meantFor}
          value={assignments.map(({ categoryId, categoryName, categoryKindName }) => ({
            id: categoryId,
            name: categoryName,
            categoryClass: { name: categoryKindName },
          }))}
          onChange={(categories) => onChange(assignmentsOf(categories, assignments))}
        />
      }
    >
      <MaskPickerTargetButton
        className={layoutClass('full')}
        label={t('INPUTS.CATEGORIES')}
        multiline
        value={
          assignments.length > 0 ? (
            <ChipList>
              {assignments.map(({ categoryId, categoryKindName, categoryName }) => (
                <MaskChip
                  key={categoryId}
                  maxWidth={18}
                  label={`${categoryKindName} / ${categoryName}`}
                  handleDelete={() => onChange(assignments.filter((other) => other.categoryId !== categoryId))}
                />
              ))}
            </ChipList>
          ) : undefined
        }
      />
    </PickerPopover>
  )
}
