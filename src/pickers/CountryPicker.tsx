import { Avatar } from '../ui/look/Avatar.tsx'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'

export const CountryPicker = ({ data, ...picker }: PickerProps) => (
  <ListPicker
    entity="country"
    layout="advanced"
    filterBy={['shortName', 'longtext']}
    sortBy="longtext"
    // Records store a country by its short name.
    getItemKey={({ shortName }) => shortName}
    {...picker}
    data={{ id: null, longtext: null, shortName: null, anglosaxon: null, ...data }}
    renderItemContent={({ shortName, longtext }) => (
      <>
        <Avatar size="m" shortName={shortName} />
        <span title={longtext}>{longtext}</span>
      </>
    )}
  />
)
