import { useRef, useState } from 'react'
import type { AnyRecord, DataFilter } from '../data/request.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { useT } from '../i18n/texts.ts'
import { storedList, storeList } from '../lib/storedList.ts'
import type { TreeHandle, TreeNode } from '../ui/lists/TreeView.tsx'
import text from '../ui/look/text.module.css'
import { EntityPickerTab, EntityPickerTabBar } from './EntityPickerTabBar.tsx'
import { PickerSearchField } from './PickerSearchField.tsx'
import { PickerTree } from './PickerTree.tsx'

interface Props {
  entity: 'document' | 'letter'
  /** Limits the offered groups. */
  prefilter?: DataFilter
  onChange?: (template: AnyRecord) => void
  /** Set by the surrounding popover. */
  fullscreen?: boolean
  onClose?: () => void
}

/** The keys in local storage for the opened groups. */
const openGroups = {
  document: 'tnwWordDocumentTemplatePickerExpandedNodes',
  letter: 'tnwWordLetterTemplatePickerExpandedNodes',
}

/** The fields of a picked template. */
export const templateFields = { id: null, body: null, fileInfos: { previewMimeType: null, previewUrl: null } } as const

/** A tree of templates in their groups. Search results are a flat list. */
export function WordTemplatePicker({ entity, prefilter, onChange, fullscreen, onClose }: Props) {
  const t = useT()
  const [search, setSearch] = useState('')
  const [expanded, setExpanded] = useState(() => remembered(openGroups[entity]))
  const treeView = useRef<TreeHandle>(null)
  const { data, pending, failed } = useDataProvider({
    untyped: true,
    entity: `${entity}TemplateGroup`,
    data: {
      id: null,
      name: null,
      templates: [entity === 'letter' ? { ...templateFields, serialLetter: null } : templateFields],
    },
    filter: prefilter,
  })
  const groups = (data as AnyRecord[])
    .map(
      (group) => ({ ...group, templates: (group.templates ?? []).filter(isSingle).toSorted(by('body')) }) as AnyRecord,
    )
    .filter(({ templates }) => entity === 'document' || templates.length)
    .toSorted(by('name'))
  const templates = groups.flatMap(({ name, templates }) =>
    (templates as AnyRecord[]).map((template) => ({ ...template, group: name }) as AnyRecord),
  )
  const wanted = search.trim().toLowerCase()
  const tree: TreeNode[] = wanted
    ? templates
        .filter(({ body }) => String(body).toLowerCase().includes(wanted))
        .toSorted(by('body'))
        .map(({ id, body, group }) => ({
          id: String(id),
          label: (
            <>
              {body} <span className={text.muted}>| {group}</span>
            </>
          ),
        }))
    : groups.map(({ id, name, templates }) => ({
        // Prefixed, because groups and templates can have the same id.
        id: groupKey(id),
        label: name,
        children: (templates as AnyRecord[]).map(({ id, body }) => ({ id: String(id), label: body })),
      }))
  const toggle = (_: unknown, next: string[]) => {
    setExpanded(next)
    const ids = next.map((key) => key.replace(GROUP, ''))
    storeList(localStorage, openGroups[entity], ids)
  }
  return (
    <>
      <PickerSearchField
        autoFocus
        value={search}
        onChange={setSearch}
        onKeyDown={(event) => treeView.current?.onSearchKey(event)}
        onBack={fullscreen ? onClose : undefined}
      />
      {entity === 'letter' && (
        <EntityPickerTabBar value="letters" onChange={() => {}}>
          <EntityPickerTab value="letters">{t('COMMON.LETTERS')}</EntityPickerTab>
          <EntityPickerTab value="serialLetters" disabled>
            {t('COMMON.SERIALLETTERS')}
          </EntityPickerTab>
        </EntityPickerTabBar>
      )}
      <PickerTree
        aria-label={t('COMMON.TEMPLATE')}
        ref={treeView}
        data={tree}
        search={search}
        pending={pending || failed}
        selectable="leaf"
        expanded={expanded}
        onNodeToggle={toggle}
        onChange={(id) => {
          const chosen = templates.find((template) => String(template.id) === id)
          if (chosen) onChange?.(chosen)
        }}
      />
    </>
  )
}

const GROUP = 'group '
const groupKey = (id: unknown) => `${GROUP}${id}`

const remembered = (key: string) => (storedList(localStorage, key) ?? []).map(groupKey)

/** Excludes templates for mail merge, which this program does not support. */
const isSingle = ({ serialLetter }: AnyRecord) => !serialLetter
const by = (field: string) => (one: AnyRecord, other: AnyRecord) => (String(one[field]) < String(other[field]) ? -1 : 1)
