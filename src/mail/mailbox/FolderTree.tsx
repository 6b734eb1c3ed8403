import { type CSSProperties, type ReactNode, useState } from 'react'
import type { MailboxFolder } from '../../data/mailboxFolders.ts'
import { useT } from '../../i18n/texts.ts'
import { ChevronDownIcon } from '../../ui/look/icons.tsx'
import css from './folders.module.css'
import type { FolderTreeNode } from './folders.ts'

interface Props {
  nodes: readonly FolderTreeNode[]
  /** Renders a folder. `isAboveShown` is whether all folders above it are visible. */
  children: (folder: MailboxFolder, isAboveShown: boolean) => ReactNode
}

/** A tree of mail folders, with all branches open at first. */
export function FolderTree({ nodes, children: draw }: Props) {
  const t = useT()
  const [closed, setClosed] = useState<readonly string[]>([])
  const toggle = (id: string) =>
    setClosed(closed.includes(id) ? closed.filter((other) => other !== id) : [...closed, id])

  const level = (nodes: readonly FolderTreeNode[], depth: number, isAboveShown: boolean): ReactNode => (
    <ul>
      {nodes.map(({ folder, children }) => {
        const isOpen = !closed.includes(folder.id)
        return (
          <li key={folder.id}>
            <div className={css.row} style={{ '--depth': depth } as CSSProperties}>
              {draw(folder, isAboveShown)}
              {children.length > 0 && (
                <button
                  type="button"
                  className={css.toggle}
                  aria-expanded={isOpen}
                  aria-label={`${t('ASSIGN_INCOMING_EMAILS.SUBFOLDERS')}: ${folder.name}`}
                  onClick={() => toggle(folder.id)}
                >
                  <ChevronDownIcon size={16} />
                </button>
              )}
            </div>
            {isOpen && children.length > 0 && level(children, depth + 1, isAboveShown && folder.isVisible)}
          </li>
        )
      })}
    </ul>
  )
  return level(nodes, 0, true)
}
