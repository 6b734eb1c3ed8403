import { useEffect, useEffectEvent, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { SearchIcon } from '../../ui/look/icons.tsx'

const QUIET = 300

/** Reports its text when the user stops typing, and at the latest when it unmounts. */
export function SearchFilterInput({ value, onChange }: { value: string; onChange: (text: string) => void }) {
  const t = useT()
  const [text, setText] = useState(value)
  const [followed, setFollowed] = useState(value)
  if (followed !== value) {
    setFollowed(value)
    setText(value)
  }
  const report = useEffectEvent(() => {
    if (text.trim() !== value.trim()) onChange(text)
  })
  useEffect(() => {
    const timer = setTimeout(() => report(), text ? QUIET : 0)
    return () => clearTimeout(timer)
  }, [text])
  useEffect(() => () => report(), [])
  return (
    <LabeledInput
      autoFocus
      label={t('SEARCH.SEARCH_TERM')}
      value={text}
      onChange={({ target }) => setText(target.value)}
      onClear={text ? () => setText('') : undefined}
      iconRight={text ? undefined : <SearchIcon />}
    />
  )
}
