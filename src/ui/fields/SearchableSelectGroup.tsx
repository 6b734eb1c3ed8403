import ClickAwayListener from '@mui/material/ClickAwayListener'
import { type ComponentProps, type Ref, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { mergeRefs, setNativeInputValue } from '../../lib/dom.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { stopClickBeneath } from '../layers/clickBeneath.ts'
import { Layer } from '../layers/layers.tsx'
import { useKeyboardListNavigation } from '../lists/listNavigation.ts'
import { SearchListItem } from '../lists/SearchListItem.tsx'
import { ChevronDownIcon } from '../look/icons.tsx'
import { InputGroup, InputGroupItem } from './InputGroup.tsx'
import { PickerTargetButton } from './PickerTargetButton.tsx'
import { SearchBarWithDropdown } from './SearchBarWithDropdown.tsx'

export interface SelectItem {
  id: string
  title: string
  number?: string | number | null
  website?: string | null
}

interface SelectGroupInput extends Pick<ComponentProps<'input'>, 'onChange' | 'onBlur' | 'required'> {
  name: string
  label?: string
  error?: string
  items?: readonly SelectItem[]
  /** Set if the caller controls the shown text. */
  value?: string
  defaultValue?: string
  withUnclear?: boolean
  /** Replaces the group's own function for clearing. */
  onClear?: (input: HTMLInputElement | null) => void
  ref?: Ref<HTMLInputElement>
}

interface Props {
  inputs: readonly SelectGroupInput[]
  /** Filters or loads the items. By default all items of the field are shown. */
  onSearch?: (
    name: string,
    text: string,
    items: readonly SelectItem[],
  ) => readonly SelectItem[] | undefined | Promise<readonly SelectItem[] | undefined>
  onItemSelect?: (name: string, item: SelectItem) => void
  /** Typing also changes the text of the field. */
  searchValueAsActiveInputValue?: boolean
}

/**
 * Fields that the user fills by searching. Each choice is stored as JSON in a hidden input with the name of the field.
 */
export function SearchableSelectGroup({ inputs, onSearch, onItemSelect, searchValueAsActiveInputValue = true }: Props) {
  const [texts, setTexts] = useState<Record<string, string>>({})
  const [active, setActive] = useState<string>()
  const [searchText, setSearchText] = useState('')
  const hidden = useRef(new Map<string, HTMLInputElement>())
  const field = inputs.find(({ name }) => name === active)
  const { items, isCurrent } = useSearch(field, searchText, onSearch)
  const { onKeyDown, rowProps } = useKeyboardListNavigation(items, isCurrent)
  const searchField = useRef<HTMLInputElement>(null)
  // Moves the focus before the browser writes the letter that has opened the search.
  useLayoutEffect(() => {
    if (active === undefined) return
    searchField.current?.focus()
    searchField.current?.select()
  }, [active])

  const textOf = ({ name, value, defaultValue }: SelectGroupInput) => value ?? texts[name] ?? defaultValue ?? ''
  const write = ({ name, value }: SelectGroupInput, text: string, item?: SelectItem) => {
    if (value === undefined) setTexts((old) => ({ ...old, [name]: text }))
    setNativeInputValue(hidden.current.get(name), item && value === undefined ? JSON.stringify(item) : text)
  }
  const clear = (from: SelectGroupInput) => {
    for (const input of inputs.slice(inputs.indexOf(from))) {
      if (input.onClear) input.onClear(hidden.current.get(input.name) ?? null)
      else write(input, '')
    }
  }
  const end = () => {
    setActive(undefined)
    setSearchText('')
  }
  const choose = (input: SelectGroupInput, item: SelectItem) => {
    if (item.title) write(input, item.title, item)
    else clear(input)
    onItemSelect?.(input.name, item)
    end()
  }

  const search = field && (
    <SearchBarWithDropdown
      ref={searchField}
      active
      placeholder={field.label}
      inputValue={searchValueAsActiveInputValue ? textOf(field) : searchText}
      onChange={({ target }) => {
        setSearchText(target.value)
        if (searchValueAsActiveInputValue) write(field, target.value)
      }}
      onKeyDown={(event) => {
        if (event.key === 'Escape') {
          event.stopPropagation()
          end()
        } else onKeyDown(event)
      }}
      dropdown={{
        items: items.map((item, index) => (
          <SearchListItem key={item.id} {...item} {...rowProps(index)} onClick={() => choose(field, item)} />
        )),
      }}
    />
  )
  return (
    <>
      {inputs.map(({ name, ref, onChange, onBlur, value, defaultValue }) => (
        <input
          key={name}
          type="text"
          hidden
          name={name}
          defaultValue={value ?? defaultValue}
          onChange={onChange}
          onBlur={onBlur}
          ref={mergeRefs(ref, (input: HTMLInputElement | null) => {
            if (input) hidden.current.set(name, input)
            else hidden.current.delete(name)
          })}
        />
      ))}
      <InputGroup>
        {inputs.map((input, index) => {
          const before = inputs[index - 1]
          const isThere = !before || !!textOf(before)
          return (
            <InputGroupItem key={input.name} active={field ? input === field : isThere}>
              {input === field ? (
                <ClickAwayListener
                  mouseEvent="onMouseUp"
                  touchEvent={false}
                  onClickAway={({ target }) => {
                    end()
                    if (target instanceof Element) stopClickBeneath(target, false)
                  }}
                >
                  <div>
                    <Layer leave={end} />
                    {search}
                  </div>
                </ClickAwayListener>
              ) : (
                <PickerTargetButton
                  label={input.label}
                  required={input.required}
                  error={input.error}
                  value={textOf(input)}
                  iconRight={<ChevronDownIcon width={20} height={20} />}
                  onClear={input.withUnclear === false ? undefined : () => clear(input)}
                  onClick={() => setActive(input.name)}
                />
              )}
            </InputGroupItem>
          )
        })}
      </InputGroup>
    </>
  )
}

const none: readonly SelectItem[] = []

/** The items of a field, filtered by the search. Only the answer to the latest search is used. */
function useSearch(field: SelectGroupInput | undefined, text: string, onSearch: Props['onSearch']) {
  const search = useLatest(onSearch)
  const [found, setFound] = useState<{ name?: string; text?: string; items?: readonly SelectItem[] }>({})
  const { name, items = none } = field ?? {}
  useEffect(() => {
    if (!name) return
    let isLatest = true
    const ask = async () => {
      const answer = await search.current?.(name, text, items)
      if (isLatest) setFound({ name, text, items: answer })
    }
    const timer = setTimeout(() => void ask(), 250)
    return () => {
      isLatest = false
      clearTimeout(timer)
    }
  }, [name, text, items, search])
  const isOfField = found.name === name
  return { items: (isOfField && found.items) || items, isCurrent: isOfField && found.text === text }
}
