/** Controls, name, time or a label, amount, five nutrients, remove: shared by every line of a meal. */
export const MEAL_GRID =
  'grid grid-cols-[48px_minmax(80px,1fr)_68px_minmax(56px,80px)_56px_58px_52px_52px_60px_24px] items-center gap-x-1 px-1';

/** A figure at rest, aligned with the digits of a field. */
export const FIGURE_CELL = 'figures pr-[9px] text-right';
