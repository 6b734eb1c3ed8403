import { Avatar } from '../ui/Avatar.tsx'
import { ListPicker, type PickerProps } from './ListPicker.tsx'

type Props = PickerProps

export const CountryPicker = (props: Props) => (
  <ListPicker
    {...props}
    entity="country"
    data={{ id: null, longtext: null, shortName: null, anglosaxon: null }}
    filterBy={['shortName', 'longtext']}
    sortBy="longtext"
    renderItemContent={({ shortName, longtext }) => (
      <>
        <Avatar size="m" shortName={shortName} />
        <span title={longtext}>{longtext}</span>
      </>
    )}
  />
)
