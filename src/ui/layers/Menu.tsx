import KitMenu, { type MenuProps } from '@mui/material/Menu'
import { passingClicks } from './clickBeneath.ts'
import { layered } from './layers.tsx'

const LayeredMenu = layered(KitMenu)

/** A menu below its button, or above it if the button is at the foot of the screen. */
export function Menu(menu: MenuProps) {
  const { anchorEl } = menu
  const isAtFoot = anchorEl instanceof Element && anchorEl.getBoundingClientRect().top > window.innerHeight * 0.75
  return <LayeredMenu {...(isAtFoot && upwards)} {...menu} onClose={passingClicks(menu, false)} />
}

const upwards = {
  // In pixels, so that the menu does not cover the edge of the bar around the button.
  anchorOrigin: { vertical: -14, horizontal: 'right' },
  transformOrigin: { vertical: 'bottom', horizontal: 'right' },
  // The bar's own padding, so that the menu ends where its last button does.
  marginThreshold: 7,
} satisfies Partial<MenuProps>
