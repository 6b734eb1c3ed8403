import Popper from '@mui/material/Popper'
import { AtSign } from 'lucide-react'
import { matchSorter, rankings } from 'match-sorter'
import { useEffect, useEffectEvent, useState } from 'react'
import { type KnownUser, useUsersContext } from '../../data/users.tsx'
import { useT } from '../../i18n/texts.ts'
import { SearchBar } from '../fields/SearchBar.tsx'
import { NothingFound } from '../lists/NothingFound.tsx'
import { UserAvatar } from '../look/UserAvatar.tsx'
import css from './Colleagues.module.css'
import type { Editor } from './kit.ts'
import { createMentionElement, typedMention } from './mentions.ts'
import type { ChooserProps, EditorTool } from './tools.ts'

/** Mentions a colleague, with the button or by typing "@" and a part of the name. Needs `UsersContextProvider`. */
export const mentions: EditorTool = {
  title: 'COMMON.INSERT_MENTION',
  Icon: AtSign,
  Chooser: ColleagueChooser,
  Watcher: ColleagueSuggestions,
}

const mention = (editor: Editor, { id, displayName }: KnownUser) =>
  editor.insert(createMentionElement({ id: String(id), text: `@${displayName}` }))

function ColleagueChooser({ edit }: ChooserProps) {
  const t = useT()
  const [text, setText] = useState('')
  const colleagues = useColleagues(text, (user) => edit((editor) => mention(editor, user)))
  return (
    <>
      <SearchBar
        autoFocus
        inputValue={text}
        placeholder={t('PICKER.SEARCH.DEFAULT')}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => void colleagues.onKey(event.nativeEvent)}
      />
      {colleagues.found.length ? <ColleagueList {...colleagues} /> : <NothingFound />}
    </>
  )
}

/** The suggestions below a typed "@". The focus stays in the text. */
function ColleagueSuggestions({ editor }: { editor: Editor }) {
  const [place, setPlace] = useState<ReturnType<typeof typedMention>>()
  const colleagues = useColleagues(place?.typed ?? '', (user) => {
    editor.setPlace(place!.range)
    mention(editor, user)
    setPlace(undefined)
  })
  const isOpen = !!place && colleagues.found.length > 0

  const onKey = useEffectEvent((event: KeyboardEvent) => {
    if (!isOpen) return
    // Escape closes only the list, not the surrounding form.
    if (colleagues.onKey(event) || event.key === 'Escape') event.stopImmediatePropagation()
    if (LEAVING_KEYS.includes(event.key)) setPlace(undefined)
  })
  useEffect(() => {
    const { text } = editor
    const listeners = new AbortController()
    const { signal } = listeners
    text.addEventListener('input', () => setPlace(typedMention(text)), { signal })
    for (const leaving of ['blur', 'pointerdown']) text.addEventListener(leaving, () => setPlace(undefined), { signal })
    // In the capture phase, before the kit inserts a new line for Enter.
    text.parentElement?.addEventListener('keydown', (event) => onKey(event), { signal, capture: true })
    return () => listeners.abort()
  }, [editor])

  return (
    <Popper open={isOpen} anchorEl={place?.range} placement="bottom-start" className={css.layer}>
      <div className={css.suggestions}>
        <ColleagueList {...colleagues} />
      </div>
    </Popper>
  )
}

const LEAVING_KEYS = ['Escape', 'ArrowLeft', 'ArrowRight', 'PageUp', 'PageDown', 'Home', 'End']

/** Finds colleagues by name and handles the keys that select one. */
function useColleagues(text: string, onChoose: (user: KnownUser) => void) {
  const found = findColleagues(useUsersContext().users, text)
  const [marked, mark] = useState({ text, index: 0 })
  const active = marked.text === text ? marked.index : 0
  /** Returns whether the list has used the key. */
  const onKey = (event: KeyboardEvent) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    const chosen = found[active]
    if (!chosen || !(step || event.key === 'Enter' || event.key === 'Tab')) return false
    event.preventDefault()
    if (step) mark({ text, index: (active + step + found.length) % found.length })
    else onChoose(chosen)
    return true
  }
  return { found, active, onKey, onChoose }
}

function ColleagueList({ found, active, onChoose }: Omit<ReturnType<typeof useColleagues>, 'onKey'>) {
  const t = useT()
  return (
    <div role="listbox" aria-label={t('COMMON.INSERT_MENTION')} className={css.list}>
      {found.map((user, index) => (
        <div
          key={user.id}
          role="option"
          tabIndex={-1}
          aria-selected={index === active}
          title={user.displayName}
          className={css.colleague}
          ref={index === active ? (row) => row?.scrollIntoView({ block: 'nearest' }) : undefined}
          // Keeps the focus in the text.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onChoose(user)}
        >
          <UserAvatar userId={user.id} size="l" />
          <span>{user.displayName}</span>
        </div>
      ))}
    </div>
  )
}

/** Each word must match a part of the first or last name. The best matches of the first word come first. */
function findColleagues(users: readonly KnownUser[], text: string) {
  const present = users.filter(({ hasLeft }) => hasLeft === false)
  const words = text.split(/\s+/).filter(Boolean)
  const search = (among: readonly KnownUser[], word: string) =>
    matchSorter(among, word, { keys: ['lastName', 'firstName'], threshold: rankings.CONTAINS })
  return words.reduceRight(search, present)
}
