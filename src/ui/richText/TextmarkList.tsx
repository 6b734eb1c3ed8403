import { Brackets } from 'lucide-react'
import { useRef, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { SearchBar } from '../fields/SearchBar.tsx'
import { Popover } from '../layers/Popover.tsx'
import { type TreeHandle, type TreeNode, TreeView } from '../lists/TreeView.tsx'
import type { Editor } from './kit.ts'
import css from './TextmarkList.module.css'
import { getTextmarks, searchTextmarks, type Textmark, type TextmarkType, textmarkMarkup } from './textmarks.ts'
import type { ChooserProps, EditorTool } from './tools.ts'

interface Props {
  type?: TextmarkType
  onChange: (choice: { textmark: Textmark; textmarkMarkup: string }) => void
}

/** A list of the text marks that the server can fill in. */
function TextmarkList({ type = 'email', onChange }: Props) {
  const t = useT()
  const [text, setText] = useState('')
  const tree = useRef<TreeHandle>(null)
  const groups = getTextmarks({ type })
  return (
    <div className={css.list}>
      <SearchBar
        autoFocus
        className={css.search}
        inputValue={text}
        placeholder={t('PICKER.SEARCH.DEFAULT')}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => tree.current?.onSearchKey(event)}
      />
      <TreeView
        ref={tree}
        search={text}
        aria-label={t('COMMON.TEXTMARK')}
        selectable="leaf"
        data={searchTextmarks(groups, text).map(toNode)}
        onChange={(id) => {
          const textmark = find(groups, String(id))
          if (textmark?.accessor) onChange({ textmark, textmarkMarkup: textmarkMarkup(textmark) })
        }}
      />
    </div>
  )
}

const toNode = ({ id, label, subItems }: Textmark): TreeNode => ({ id, label, children: subItems?.map(toNode) })

const find = (marks: Textmark[], id: string): Textmark | undefined =>
  marks.flatMap((mark) => (mark.id === id ? mark : (find(mark.subItems ?? [], id) ?? []))).at(0)

/** The tool that inserts text marks: `tools={[textmarks('erp')]}`. Create it outside the component. */
export const textmarks = (type?: TextmarkType): EditorTool => ({
  title: 'COMMON.TEXTMARK',
  Icon: Brackets,
  Chooser: ({ edit }: ChooserProps) => (
    <TextmarkList type={type} onChange={({ textmarkMarkup }) => edit((editor) => editor.insert(textmarkMarkup))} />
  ),
})

interface ButtonProps extends Partial<Props> {
  /** Receives the chosen text mark. For a button beside an editor without a toolbar. */
  editor?: Editor
  iconSize?: 'small' | 'medium' | 'large'
}

export function TextmarkPickerButton({ type, editor, iconSize = 'large', onChange }: ButtonProps) {
  const t = useT()
  const [opened, open] = useState<{ anchor: HTMLElement; place?: Range }>()
  return (
    <>
      <IconButtonWithTooltip
        icon={<Brackets size={20} strokeWidth={1.75} aria-hidden />}
        tooltip={t('COMMON.TEXTMARK')}
        size={iconSize}
        aria-haspopup="dialog"
        // Keeps the focus in the editor, so that the user can continue typing after the text mark.
        onMouseDown={(event) => event.preventDefault()}
        onClick={({ currentTarget: anchor }) => open({ anchor, place: editor?.getPlace() })}
      />
      <Popover
        open={!!opened}
        anchorEl={opened?.anchor}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        transitionDuration={0}
        onClose={() => open(undefined)}
      >
        <TextmarkList
          type={type}
          onChange={(choice) => {
            open(undefined)
            editor?.setPlace(opened?.place ?? editor.getPlace())
            editor?.insert(choice.textmarkMarkup)
            onChange?.(choice)
          }}
        />
      </Popover>
    </>
  )
}
