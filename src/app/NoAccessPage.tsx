import { House, LogOut } from 'lucide-react'
import { logoutAction, useDispatch } from '../core/actions.ts'
import { useTenant } from '../core/tenant.tsx'
import { useT } from '../i18n/texts.ts'
import { BaseActionButton } from '../ui/buttons/BaseActionButton.tsx'
import { SadFaceAnimation } from '../ui/waiting/SadFaceAnimation.tsx'
import css from './NoAccessPage.module.css'

/** Shown if the address names a tenant that the user has no access to. */
export function NoAccessPage() {
  const t = useT()
  const dispatch = useDispatch()
  const { tenants, setActiveTenant } = useTenant()
  const [home] = tenants
  return (
    <div className={css.page}>
      <SadFaceAnimation className={css.face} />
      <p>{t('NO_ACCESS_PAGE.MESSAGE.FORBIDDEN_TENANT')}</p>
      <div className={css.ways}>
        <BaseActionButton
          icon={<House size={20} />}
          title={t('NO_ACCESS_PAGE.BUTTONS.HOME')}
          onClick={() => home && setActiveTenant(home.id)}
        />
        <BaseActionButton
          icon={<LogOut size={20} />}
          title={t('NO_ACCESS_PAGE.BUTTONS.CHANGE_USER')}
          onClick={() => dispatch(logoutAction())}
        />
      </div>
    </div>
  )
}
