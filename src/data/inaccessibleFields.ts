import { useUser } from '../core/user.tsx'
import type { EntityType } from '../model/index.ts'
import { permissionRules } from './permissions.ts'

/** The fields from which users can work out a purchase price. */
const purchasePrices: Partial<Record<EntityType, readonly string[]>> = {
  article: ['entryPrice'],
  position: ['purchasePrice', 'purchasePriceSurcharge', 'rohertrag'],
  supplier: ['purchasePriceList'],
}

const accessibilityOf = (hidden: Partial<Record<EntityType, readonly string[]>>) => {
  const isInaccessible = (entity: EntityType, field: string) => hidden[entity]?.includes(field) ?? false
  return {
    isInaccessible,
    isEveryInaccessible: (entity: EntityType, fields: readonly string[]) =>
      fields.every((field) => isInaccessible(entity, field)),
  }
}
const [all, withoutPurchasePrices] = [accessibilityOf({}), accessibilityOf(purchasePrices)]

/** Tells forms, lists and previews which fields the user may not see. */
export function useInaccessibleFields() {
  const user = useUser()
  return user && permissionRules.canSeePurchasePrices(user) ? all : withoutPurchasePrices
}
