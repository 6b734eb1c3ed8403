import { useWatch } from 'react-hook-form'
import { useUser } from '../../core/user.tsx'
import { type AccessGroup, useAccessGroups } from '../../data/accessGroups.ts'
import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { MaskLabeledCheckbox } from '../../masks/fields/CheckField.tsx'
import text from '../../ui/look/text.module.css'

/** The groups of colleagues who can see the project. */
export function AccessGroups() {
  const t = useT()
  const isMaster = !!useUser()?.isMaster
  const { groups } = useAccessGroups()
  const { value, onChange } = useMaskController({ name: 'projectAccessGroups' }).field
  const [parent, children] = useWatch({ name: ['parentProject', 'childProjects'] })
  // The project's own groups stay in the form and apply again if the parent is removed. A stored parent is loaded
  // without groups, because the project has the same.
  const visible: Pick<AccessGroup, 'id' | 'name'>[] =
    (parent?.projectAccessGroups === undefined ? value : parent.projectAccessGroups) ?? []
  const toggle = ({ id, name }: AccessGroup) => {
    const others = visible.filter((group) => group.id !== id)
    onChange(others.length < visible.length ? others : [...visible, { id, name }])
  }
  return (
    <>
      {parent ? (
        <p className={text.muted}>{t('COMMON.RIGHTS_GROUP.PARENT_EXIST', { project: parent.name })}</p>
      ) : (
        children?.length > 0 && <p className={text.muted}>{t('COMMON.RIGHTS_GROUP.CHILD_EXIST')}</p>
      )}
      {groups.map((group) => (
        <MaskLabeledCheckbox
          key={group.id}
          label={group.name}
          checked={visible.some(({ id }) => id === group.id)}
          disabled={parent || !isMaster ? true : undefined}
          title={isMaster ? undefined : t('RIGHTS.MISSING')}
          onChange={() => toggle(group)}
        />
      ))}
    </>
  )
}
