/*
 * Renders the two pickers that decide what a mail will be filed under: a contact or company, and a
 * project. The choice itself lives in the mailbox manager, which hands it out per mail and takes
 * changes back through its callbacks. Both pickers offer the server's suggestions while the search
 * text is blank and switch to a search once the user types. The company behind the chosen contact
 * feeds into the project picker.
 */
import { type ReactElement, type ReactNode, useState } from 'react'
import { together } from '../../data/answers.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useLanguage, useT } from '../../i18n/texts.ts'
import { linkPartner, projectsOf } from '../../masks/record/linkedRecords.ts'
import type { PickerProps } from '../../pickers/FixedDataPicker.tsx'
import { ListPicker } from '../../pickers/ListPicker.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { OpenEntriesContext } from '../../ui/fields/openEntry.ts'
import { ContactLabel, contactLabelText, ProjectLabel, SuggestionsHint } from './labels.tsx'
import {
  companyOf,
  type MailboxContent,
  namedFields,
  type Sender,
  suggestedContactFields,
  suggestedSenders,
} from './mailboxContent.ts'
import { useMailboxContentManagerContext } from './manager.tsx'

interface ChoiceProps {
  mail: MailboxContent
  /** Renders the button of the picker with the selected value or the number of suggestions. */
  children: (shown: ReactNode) => ReactElement
}

/** Selects the contact or company that the mail will be filed under. */
export function ContactChoice({ mail, children }: ChoiceProps) {
  const { choiceOf, onContactChange, openEntriesOf } = useMailboxContentManagerContext()
  const { contact } = choiceOf(mail)
  const suggestions = suggestedSenders(mail)
  const picker = (
    <ContactSuggestionPicker
      value={contact}
      suggestions={suggestions}
      onChange={(chosen) => onContactChange(mail, chosen)}
    />
  )
  // Both pickers of a mail share the same open entries. Before filing, the manager settles them
  // and files nothing if one of them fails to settle, so a name still being typed is not skipped.
  return (
    <OpenEntriesContext value={openEntriesOf(mail)}>
      <PickerPopover picker={picker} width={WIDTH}>
        {children(contact ? <ContactLabel contact={contact} /> : hintAt(suggestions))}
      </PickerPopover>
    </OpenEntriesContext>
  )
}

/** Selects the project that the mail will be filed under. */
export function ProjectChoice({ mail, children }: ChoiceProps) {
  const { choiceOf, onProjectChange, openEntriesOf } = useMailboxContentManagerContext()
  const { contact, project } = choiceOf(mail)
  // For a contact person this is the business partner, for a chosen company the company itself.
  // Without a contact it is null, and no projects are offered first.
  const company = companyOf(contact)
  const suggestions = mail.possibleProjects
  const picker = (
    <ProjectSuggestionPicker
      value={project}
      suggestions={suggestions}
      offeredFirst={company ? projectsOf(linkPartner(company)) : undefined}
      onChange={(chosen) => onProjectChange(mail, chosen)}
    />
  )
  return (
    <OpenEntriesContext value={openEntriesOf(mail)}>
      <PickerPopover picker={picker} width={WIDTH}>
        {children(project ? <ProjectLabel project={project} /> : hintAt(suggestions))}
      </PickerPopover>
    </OpenEntriesContext>
  )
}

/**
 * Null and an empty list both give undefined, so the button never shows a count of zero.
 */
const hintAt = (suggestions: readonly unknown[] | null) =>
  suggestions?.length ? <SuggestionsHint count={suggestions.length} /> : undefined
const WIDTH = '24rem'

/**
 * `value` and `onChange` are not read here; they travel with the other picker props to the inner
 * picker.
 */
interface Props extends PickerProps {
  suggestions: readonly AnyRecord[] | null | undefined
}

/** Shows the server's suggestions, and searches all companies and contacts when the user types. */
function ContactSuggestionPicker({ suggestions, ...picker }: Props) {
  const t = useT()
  const [search, setSearch] = useState('')
  // Called on every render, even while suggestions are shown, because hooks must keep their order.
  // A blank search skips all three requests.
  const found = useSenders(search.trim())
  // With two suggestions and the text "" or "  " the list holds those two; with "Ber" it holds the
  // search results. Without suggestions a blank text also leads to `found`, which has requested
  // nothing.
  const fixed = !search.trim() && suggestions?.length ? { data: [...suggestions], pending: false } : found
  return (
    <ListPicker
      {...picker}
      layout="advanced"
      placeholder={t('PICKER.SEARCH.DEFAULT')}
      startsEmpty={!suggestions?.length}
      filterBy="name"
      suppressFilter
      fixedDataSet={fixed}
      getItemKey={keyOf}
      onSearchValueChange={setSearch}
      renderItemContent={(contact) => <ContactLabel contact={contact} />}
    />
  )
}

/** Customers, suppliers and contacts can have the same id. */
const keyOf = ({ __typename, businessPartnerType, id }: Sender) => `${__typename} ${businessPartnerType} ${id}`

function useSenders(search: string) {
  const language = useLanguage()
  // The percent signs are wildcards: "berg" becomes "%berg%" and matches anywhere in the name. A
  // company name must contain the whole text in one piece, whereas contacts are matched word by
  // word.
  const named = { $eq: `%${search}%` }
  const company = {
    data: namedFields,
    filter: [{ name: named }],
    sort: [{ field: 'name', direction: 'ASCENDING' }],
  } as const
  // Three hook calls in a fixed order, so a kind that isn't needed has to be skipped rather than
  // left out. For contacts, "Berger Olga" becomes the two conditions "%Berger%" and "%Olga%",
  // which makes the order of the words irrelevant.
  const results = [
    useDataProvider({ entity: 'customer', ...company, skip: !search }),
    useDataProvider({ entity: 'supplier', ...company, skip: !search }),
    useDataProvider({
      entity: 'contact',
      data: suggestedContactFields,
      // Also finds "Berger Olga".
      filter: [
        { layedOff: { $eq: false } },
        ...search.split(/\s+/).map((word) => ({ displayName: { $eq: `%${word}%` } })),
      ],
      sort: [{ field: 'displayName', direction: 'ASCENDING' }],
      skip: !search,
    }),
  ]
  // Each request is sorted only within itself, so the joined list is sorted again by the label
  // that the user sees. `flatMap` creates a new array, which lets `sort` work in place without
  // reordering the requests' own data.
  const all = results.flatMap(({ data }) => data as AnyRecord[])
  return {
    data: all.sort((a, b) => contactLabelText(a).localeCompare(contactLabelText(b), language)),
    ...together(...results),
  }
}

function ProjectSuggestionPicker({ suggestions, ...picker }: Props) {
  const [search, setSearch] = useState('')
  // Once this is false, no fixed data is passed and `RecordPicker` has to fill the list itself.
  // That happens with any typed text, and also when the suggestions are null or empty.
  const isOffering = !search.trim() && !!suggestions?.length
  return (
    <RecordPicker
      of="project"
      {...picker}
      layout="advanced"
      fixedDataSet={isOffering ? { data: [...suggestions] } : undefined}
      onSearchValueChange={setSearch}
    />
  )
}
