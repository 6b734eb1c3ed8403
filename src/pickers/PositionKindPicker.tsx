import { type ErpPositionsArt, erpPositionKinds } from '../data/enums.ts'
import type { AnyRecord, AnyShape } from '../data/request.ts'
import { type TextKey, useT } from '../i18n/texts.ts'
import { ResizableArea } from '../ui/look/ResizableArea.tsx'
import text from '../ui/look/text.module.css'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'
import type { PickerTabConfig } from './picker.ts'

/** What a row can be besides an article. */
const functions = {
  TEXTZEILE: 'COMMON.ERP.EMPTY',
  ZWISCHENSUMME: 'COMMON.ERP.SUB_TOTAL',
  TITEL: 'COMMON.ERP.TITLE',
  TITELSUMME: 'COMMON.ERP.TITLE_TOTAL',
  SEITENUMBRUCH: 'COMMON.PAGE_BREAK',
} satisfies Partial<Record<ErpPositionsArt, TextKey>>

interface Props extends Omit<PickerProps, 'onChange'> {
  /** Fields that the caller wants to know of the article besides. */
  data?: AnyShape
  /** Offers what is no article on a second tab. */
  showFunctions?: boolean
  /** An article, or the kind of a row that holds none. */
  onChange?: (choice: AnyRecord | ErpPositionsArt | null) => void
  /** Makes the picker as wide as the user has drawn it. */
  size?: { width?: number }
  onSizeChange?: (size: { width?: number }) => void
}

/** What a new row of a document shall hold. */
export function PositionKindPicker(props: Props) {
  const { data, showFunctions, onChange, size, onSizeChange, ...picker } = props
  const t = useT()
  const articles: PickerTabConfig = {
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
  }
  const others: PickerTabConfig = {
    label: t('COMMON.FUNCTIONS'),
    placeholder: t('SEARCH.SEARCH_FUNCTIONS'),
    // Whoever knows the server's word for it finds it too.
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
      tabs={showFunctions ? [articles, others] : [articles]}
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
