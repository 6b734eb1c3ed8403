import { Blocks } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import type { DataFilterItem } from '../../data/request.ts'
import { useDataProvider, WHOLE_LIST } from '../../data/useDataProvider.ts'
import { sortedByName } from '../../i18n/sorting.ts'
import { useT } from '../../i18n/texts.ts'
import { isOfInputMethod } from '../../lib/keys.ts'
import { textToHtml } from '../../lib/text.ts'
import { useDebounced } from '../../lib/useDebounced.ts'
import { SearchBar } from '../fields/SearchBar.tsx'
import { useWhenLoaded } from '../lists/listNavigation.ts'
import { NothingFound } from '../lists/NothingFound.tsx'
import { CollapsibleSection } from '../look/CollapsibleSection.tsx'
import css from './TextBuildingBlocks.module.css'
import type { ChooserProps, EditorTool } from './tools.ts'

/** Inserts the company's text modules. */
export const textBuildingBlocks: EditorTool = {
  title: 'COMMON.TEXTBUILDINGBLOCK',
  Icon: Blocks,
  Chooser: TextBuildingBlockPicker,
}

function TextBuildingBlockPicker({ edit }: ChooserProps) {
  const t = useT()
  const [text, setText] = useState('')
  const wanted = text.trim()
  const searched = useDebounced(wanted, 200)
  const { data, pending } = useDataProvider(
    { entity: 'textBuildingBlockGroup', data: { id: null, name: null } },
    WHOLE_LIST,
  )
  const [loading, setLoading] = useState(0)
  const [failures, setFailures] = useState(0)
  // Changes a little later than `searched`: by then, `loading` counts the lists that search for the new text.
  const requested = useDebounced(searched, 50)
  const picker = useRef<HTMLDivElement>(null)
  const [takeFirst, takeNothing] = useWhenLoaded(pending || loading > 0 || requested !== wanted, () => {
    if (wanted) picker.current?.querySelector<HTMLElement>(`.${css.block}`)?.click()
  })
  // A list that has failed may contain the text, so "nothing found" would be wrong.
  const isAnswered = !!wanted && requested === wanted && !pending && !loading && !failures
  const list = { text: searched, edit, setLoading, setFailures }
  return (
    <div ref={picker} className={css.blocks} data-answered={isAnswered || undefined}>
      <SearchBar
        autoFocus
        inputValue={text}
        placeholder={t('INPUTS.SEARCH_TEXTBLOCKS')}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => {
          takeNothing()
          if (event.key === 'Enter' && !isOfInputMethod(event)) takeFirst()
        }}
      />
      {byName(data).map(({ id, name }) => (
        <BlockGroup key={id} id={id} name={name} {...list} />
      ))}
      {/* The form of a text module does not ask for a group, so new ones have none. */}
      <BlockList within={NO_GROUP} {...list} />
      {isAnswered && <NothingFound />}
    </div>
  )
}

type CountLists = (change: (lists: number) => number) => void

interface SearchedProps extends Pick<ChooserProps, 'edit'> {
  /** The search text. */
  text: string
  setLoading: CountLists
  setFailures: CountLists
}

/** A group that loads its text modules when it opens, by a click or by a search. */
function BlockGroup({ id, name, ...searched }: SearchedProps & { id: number; name: string }) {
  const [isOpen, setOpen] = useState(false)
  return (
    <CollapsibleSection title={name} defaultOpen={isOpen || !!searched.text} onToggled={setOpen}>
      <BlockList within={{ groupId: { $eq: id } }} isClosed={!isOpen && !searched.text} {...searched} />
    </CollapsibleSection>
  )
}

const NO_GROUP = { $or: [{ groupId: { $eq: null } }, { groupId: { $eq: 0 } }] } as const

interface BlockListProps extends SearchedProps {
  within: DataFilterItem
  isClosed?: boolean
}

function BlockList({ within, isClosed = false, text, edit, setLoading, setFailures }: BlockListProps) {
  const { data, pending, failed } = useDataProvider(
    {
      operationName: 'GetTextBuildingBlocks',
      entity: 'textBuildingBlock',
      data: { id: null, name: null, text: null, rtfText: null, groupId: null },
      sort: [{ field: 'name', direction: 'ASCENDING' }],
      filter: [{ name: { $eq: `%${text}%` } }, within],
      skip: isClosed,
    },
    WHOLE_LIST,
  )
  useCounted(pending, setLoading)
  useCounted(failed, setFailures)
  return byName(data).map((block) => (
    <button
      key={block.id}
      type="button"
      className={css.block}
      title={block.name}
      onClick={() => edit((editor) => editor.insert(textToHtml(block.text)))}
    >
      {block.name}
    </button>
  ))
}

function useCounted(isCounted: boolean, count: CountLists) {
  useEffect(() => {
    if (!isCounted) return
    count((lists) => lists + 1)
    return () => count((lists) => lists - 1)
  }, [isCounted, count])
}

const byName = <Row extends { name: string }>(rows: readonly (Row | null)[]) =>
  sortedByName(
    rows.filter((row) => row !== null),
    ({ name }) => name,
  )
