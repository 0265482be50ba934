/*
 * Renders a row of toggle chips for the type of a set, and hands each choice to `change` as a
 * function that returns the update.
 */
import { SET_TYPE_BADGE_VARIANT, sessionSetTypeUpdate } from '@shared/training/session-sets';
import type { SessionSetView } from '@shared/training/session-views';
import { getSetType } from '@shared/training/set-types';
import { useTranslation } from 'react-i18next';
import { enumLabel } from '@/lib/enum-label';
import type { SetChange } from '../lib/session-writes';
import { SetFlagChip } from './set-flag-chip';

/**
 * The chips appear in this order. The const assertion keeps the names as literal types, which the
 * lookup of the tone and the update rely on.
 */
const TYPES = [
  ['warmup', 'flame'],
  ['amrap', 'infinity'],
  ['dropset', 'trending-down'],
  ['rest_pause', 'pause'],
  ['failure', 'lightning'],
] as const;

interface SetTypeChipsProps {
  set: SessionSetView;
  change: (how: SetChange) => unknown;
}

/** A set has one type at most: choosing the present one makes it a normal set again. */
export function SetTypeChips({ set, change }: SetTypeChipsProps) {
  const { t } = useTranslation();
  // A normal set matches none of the entries, so no chip is selected.
  const current = getSetType(set);
  return TYPES.map(([type, icon]) => (
    <SetFlagChip
      key={type}
      icon={icon}
      label={enumLabel(t, 'setType', type)}
      selected={type === current}
      tone={SET_TYPE_BADGE_VARIANT[type]}
      onClick={() => change(() => sessionSetTypeUpdate(type === current ? 'normal' : type))}
    />
  ));
}
