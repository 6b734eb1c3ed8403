import type { RatingStatus } from '../data/opportunityRating.ts'
import type { PickerProps } from './FixedDataPicker.tsx'
import { SimpleEntityPicker } from './SimpleEntityPicker.tsx'

export const ratingStatusText = ({ ratingValue, name }: Pick<RatingStatus, 'ratingValue' | 'name'>) =>
  [`${ratingValue} %`, name].filter(Boolean).join(' - ')

/** Picks the stage of a sales opportunity. */
export const RatingStatusPicker = (picker: PickerProps) => (
  <SimpleEntityPicker
    sortBy="ratingValue"
    sortFixedData
    renderItemContent={(status) => <span>{ratingStatusText(status as RatingStatus)}</span>}
    {...picker}
    entity="salesOpportunityRatingStatus"
    operationName="GetSalesOpportunityRatingStatus"
    filterBy={['name', 'ratingValue']}
  />
)
