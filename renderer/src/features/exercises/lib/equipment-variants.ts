import type { TableRow } from '@shared/sdk/table-row';

/** One manufacturer's model of an equipment type. */
export interface EquipmentVariant {
  readonly id: string;
  readonly equipmentId: string | null;
  readonly name: string;
  /** Free text, from before there was `brandId`. */
  readonly brand: string | null;
  readonly brandId: string | null;
  readonly companyId: string | null;
  /** Whose own machine it is, if it is nobody else's. */
  readonly ownerId: string | null;
  readonly isRetired: boolean;
  readonly isGlobal: boolean;
  /** Generated for an unknown model: nobody chose its name. */
  readonly isPlaceholder: boolean;
  /** What the numbers on its plates are. */
  readonly loadUnit: string | null;
}

const toVariant = (row: TableRow<'equipment_variants'>): EquipmentVariant => ({
  id: row.id,
  equipmentId: row.equipment_id ?? null,
  name: row.name ?? '',
  brand: row.brand || null,
  brandId: row.brand_id ?? null,
  companyId: row.company_id ?? null,
  ownerId: row.user_id ?? null,
  isRetired: row.is_retired === true,
  isGlobal: row.is_global === true,
  isPlaceholder: row.is_placeholder === true,
  loadUnit: row.load_display_unit ?? null,
});

/** Whether these people may choose a machine. The others are named where they have been chosen already. */
export const isOfferedTo = (
  { ownerId, isRetired }: EquipmentVariant,
  people: readonly (string | null | undefined)[],
): boolean => !isRetired && (ownerId === null || people.includes(ownerId));

function rankOf({ isGlobal, companyId }: EquipmentVariant): number {
  if (isGlobal) return 0;
  return companyId ? 1 : 2;
}

/** The catalogue's, then the company's, then the user's own; each by name. */
export const orderedVariants = (rows: readonly TableRow<'equipment_variants'>[]) =>
  rows.map(toVariant).sort((a, b) => rankOf(a) - rankOf(b) || a.name.localeCompare(b.name));

export function machineLabel(
  { name, brandId, isPlaceholder, ...variant }: EquipmentVariant,
  brands: readonly TableRow<'brands'>[],
) {
  const brand = brands.find(({ id }) => id === brandId)?.name || variant.brand;
  return { label: brand ? `${name} · ${brand}` : name, brand, isPlaceholder };
}
