import KitMenu from '@mui/material/Menu'
import { layered } from './layers.tsx'

export const Menu = layered(KitMenu)
