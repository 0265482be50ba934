/*
 * Shows a habit's kind as a badge: 'build' in the success variant, 'quit' in the danger variant,
 * and any other kind in the secondary one.
 */
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { habitKindLabel } from '../lib/habit-labels';
import type { HabitKind } from '../lib/habit-records';

export function HabitKindBadge({ kind }: { kind: HabitKind }) {
  const { t } = useTranslation();
  const variant = kind === 'build' ? 'success' : kind === 'quit' ? 'danger' : 'secondary';
  return <Badge variant={variant}>{habitKindLabel(t, kind)}</Badge>;
}
