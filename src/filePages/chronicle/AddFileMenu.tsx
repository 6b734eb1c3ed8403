/*
 * Builds a floating button whose menu lists the widgets of the page under the titles of their
 * groups. The groups come from the same hook that the page uses, so both follow one configuration.
 * Each item asks for its own link and permission, then closes the shared menu when it is clicked.
 */
import MenuItem from '@mui/material/MenuItem'
import type { MouseEvent } from 'react'
import { TenantLink } from '../../core/tenant.tsx'
import { usePermissions } from '../../data/permissions.ts'
import { findText, useT } from '../../i18n/texts.ts'
import { usePopoverState } from '../../lib/dom.ts'
import { FloatingButton } from '../../ui/buttons/FloatingButton.tsx'
import { Menu } from '../../ui/layers/Menu.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { AddIcon } from '../../ui/look/icons.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import { typeAheadOfLink } from '../../ui/screens/useTypedAhead.ts'
import { fileWidgetTitle, useWidgetLinks } from '../FileCardWidget.tsx'
import type { WidgetDefinition } from '../layoutWidgets.ts'
import { useWidgetGroups } from '../WidgetGroups.tsx'
import css from './ChronoFileList.module.css'

/** A menu to create a record of each kind that the page has a widget for. */
export function AddFileMenu() {
  const t = useT()
  const groups = useWidgetGroups()
  // The click handler goes to the button and the rest to the menu; the items receive its onClose
  // to close it themselves.
  const { handleClick, ...menu } = usePopoverState('top')
  // Titles and items end up in one flat list, so a group with three widgets adds four entries. A
  // group whose key is missing or finds no text shows its name.
  return (
    <>
      <FloatingButton
        className={css.add}
        icon={<AddIcon size={24} />}
        tooltip={t('COMMON.NEW')}
        aria-haspopup="menu"
        onClick={handleClick}
      />
      <Menu {...menu} slotProps={{ paper: { className: css.menu } }}>
        {groups.flatMap(({ id, name, i18nKey, widgets }) => [
          <TitledDivider key={id} horizontalPadding title={(i18nKey && findText(i18nKey)) || name} />,
          ...widgets.map((definition) => (
            <AddFileMenuItem key={definition.id} definition={definition} closeMenu={menu.onClose} />
          )),
        ])}
      </Menu>
    </>
  )
}

/**
 * A component of its own because it calls hooks for each widget, and the number of widgets can
 * change between renders.
 */
function AddFileMenuItem({ definition, closeMenu }: { definition: WidgetDefinition; closeMenu: () => void }) {
  const { newHref } = useWidgetLinks(definition)
  const t = useT()
  // Checked for the entity of each widget, so one menu can mix enabled and disabled items. The
  // tooltip with the reason shows only on the disabled ones.
  const mayAdd = usePermissions().untypedPermissions(definition.entity).canAdd()
  return (
    <Tooltip title={t('RIGHTS.MISSING')} hide={mayAdd} activateForDisabled={!mayAdd}>
      <MenuItem
        component={TenantLink}
        to={newHref}
        disabled={!mayAdd}
        onClick={(event: MouseEvent) => {
          // Navigation is left to the link; the handler closes the menu and passes the click on to
          // typeAheadOfLink.
          closeMenu()
          typeAheadOfLink(event)
        }}
      >
        {fileWidgetTitle(definition)}
      </MenuItem>
    </Tooltip>
  )
}
