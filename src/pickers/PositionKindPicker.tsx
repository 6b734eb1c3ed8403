import { type ErpPositionsArt, erpPositionKinds } from '../data/enums.ts'
import type { AnyRecord, AnyShape } from '../data/request.ts'
import { type TextKey, t, useT } from '../i18n/texts.ts'
import { ResizableArea } from '../ui/look/ResizableArea.tsx'
import text from '../ui/look/text.module.css'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker, useRememberChoice } from './ListPicker.tsx'
import type { PickerTabConfig } from './picker.ts'
import { useFindFirst } from './usePickerItems.ts'

/** The kinds of positions without an article. */
const functions = {
  TEXTZEILE: 'INPUTS.TEXT',
  ZWISCHENSUMME: 'COMMON.ERP.SUB_TOTAL',
  TITEL: 'COMMON.ERP.TITLE',
  TITELSUMME: 'COMMON.ERP.TITLE_TOTAL',
  SEITENUMBRUCH: 'COMMON.PAGE_BREAK',
} satisfies Partial<Record<ErpPositionsArt, TextKey>>

const articlesWith = (data?: AnyShape): PickerTabConfig => ({
  label: t('COMMON.ARTICLE'),
  entity: 'article',
  data: { id: null, number: null, name: null, ...data },
  placeholder: t('SEARCH.ARTICLE_SEARCH_BY'),
  filterBy: ['number', 'name'],
  sortBy: 'name',
  useSearchHistory: true,
  favorites: true,
  prefilter: [{ isShutDown: { $eq: false } }],
  renderItemContent: ({ number, name }) => (
    <span title={[number, name].filter(Boolean).join(' ')}>
      {number && <span className={text.muted}>{`${number} | `}</span>}
      {name}
    </span>
  ),
})

/** Returns a function that chooses the article which the picker would offer first. `data` names further fields to load. */
export function useFindArticle(data: AnyShape) {
  const articles = articlesWith(data)
  const find = useFindFirst(articles)
  const remember = useRememberChoice(articles)
  return async (search: string) => {
    const article = await find(search)
    if (article) remember(article)
    return article
  }
}

interface Props extends Omit<PickerProps, 'onChange'> {
  /** Further fields of the article to load. */
  data?: AnyShape
  /** Offers the kinds without an article on a second tab. */
  showFunctions?: boolean
  /** Receives an article, or the kind of a position without one. */
  onChange?: (choice: AnyRecord | ErpPositionsArt | null) => void
  /** The width that the user has dragged the picker to. */
  size?: { width?: number }
  onSizeChange?: (size: { width?: number }) => void
}

/** Picks the content of a new position. */
export function PositionKindPicker(props: Props) {
  const { data, showFunctions, onChange, size, onSizeChange, ...picker } = props
  const t = useT()
  const others: PickerTabConfig = {
    label: t('COMMON.FUNCTIONS'),
    placeholder: t('SEARCH.SEARCH_FUNCTIONS'),
    // Users can also search for the server's names of the kinds.
    filterBy: ['name', 'number'],
    fixedDataSet: {
      data: Object.entries(functions).map(([kind, title]) => ({ id: kind, number: kind, name: t(title) })),
    },
    renderItemContent: ({ name }) => <span title={name}>{name}</span>,
  }
  const list = (
    <ListPicker
      {...picker}
      layout="advanced"
      tabs={showFunctions ? [articlesWith(data), others] : [articlesWith(data)]}
      onChange={(item: AnyRecord | null) => onChange?.(erpPositionKinds.find((kind) => kind === item?.number) ?? item)}
    />
  )
  if (!size) return list
  return (
    <ResizableArea handles="right" minWidth={360} size={size} onResize={onSizeChange}>
      {list}
    </ResizableArea>
  )
}
