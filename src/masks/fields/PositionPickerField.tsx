import type { AnyRecord } from '../../data/request.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { FixedDataPicker } from '../../pickers/FixedDataPicker.tsx'
import { PickerField } from './PickerField.tsx'
import css from './PositionPickerField.module.css'
import type { NamedPickerFieldProps } from './pickerFields.tsx'

interface Props extends NamedPickerFieldProps {
  /** The positions of the chosen order. */
  positions: readonly AnyRecord[]
}

/** Only goods and services can be chosen. Titles, texts and sums are shown for orientation. */
const isChoosable = ({ positionKind }: AnyRecord) => ['STANDARD', 'STUECKLISTE'].includes(positionKind)

/** Picks the position of an order that the record refers to. */
export const PositionPickerField = ({ positions, ...field }: Props) => (
  <PickerField
    label="COMMON.POSITION"
    text={nameOf}
    picker={
      <FixedDataPicker
        layout="advanced"
        maxItems={5}
        head={<Columns />}
        dataSet={positions.toSorted((one, other) => one.index - other.index)}
        filterBy={['number', 'longtext', 'shortText']}
        disabledItemsIds={positions.filter((position) => !isChoosable(position)).map(({ id }) => id)}
        renderItemContent={(position) => (
          <span className={css.row} title={textOf(position)}>
            <span>{position.number}</span>
            <span>{textOf(position)}</span>
            {isChoosable(position) && (
              <>
                <span>{formatNumber(position.amount, { minimum: 0 })}</span>
                <span>{position.unit}</span>
              </>
            )}
          </span>
        )}
      />
    }
    empty={null}
    {...field}
  />
)

function Columns() {
  const t = useT()
  return (
    <span className={css.row}>
      <span>{t('POSITIONS_PICKER.COLUMNS.NUMBER')}</span>
      <span>{t('POSITIONS_PICKER.COLUMNS.TEXT')}</span>
      <span>{t('POSITIONS_PICKER.COLUMNS.AMOUNT')}</span>
      <span>{t('POSITIONS_PICKER.COLUMNS.UNIT')}</span>
    </span>
  )
}

const textOf = ({ longtext, shortText }: AnyRecord) => longtext || shortText

const nameOf = (position: AnyRecord | null | undefined) =>
  position && [position.number, textOf(position)].filter(Boolean).join(' ')
