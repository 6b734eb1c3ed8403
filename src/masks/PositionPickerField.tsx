import type { AnyRecord } from '../data/request.ts'
import { formatNumber } from '../i18n/numbers.ts'
import { FixedDataPicker } from '../pickers/FixedDataPicker.tsx'
import { PickerField } from './PickerField.tsx'
import css from './PositionPickerField.module.css'
import type { NamedPickerFieldProps } from './pickerFields.tsx'

interface Props extends NamedPickerFieldProps {
  /** The lines of the chosen order. */
  positions: readonly AnyRecord[]
}

/** Goods and services. Titles, texts and sums between them only show the way. */
const isChoosable = ({ positionKind }: AnyRecord) => ['STANDARD', 'STUECKLISTE'].includes(positionKind)

/** Which line of an order a record is about. */
export const PositionPickerField = ({ positions, ...field }: Props) => (
  <PickerField
    label="COMMON.POSITION"
    text={nameOf}
    picker={
      <FixedDataPicker
        layout="auto"
        maxItems={5}
        dataSet={positions.toSorted((one, other) => one.index - other.index)}
        filterBy={['number', 'longtext']}
        disabledItemsIds={positions.filter((position) => !isChoosable(position)).map(({ id }) => id)}
        renderItemContent={(position) => (
          <>
            <span title={position.longtext}>{nameOf(position)}</span>
            {isChoosable(position) && (
              <span className={css.amount}>
                {formatNumber(position.amount, { minimum: 0 })} {position.unit}
              </span>
            )}
          </>
        )}
      />
    }
    empty={null}
    {...field}
  />
)

const nameOf = (position: AnyRecord | null | undefined) =>
  position && [position.number, position.longtext || position.shortText].filter(Boolean).join(' ')
