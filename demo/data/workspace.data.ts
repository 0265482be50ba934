import type { DataContext } from './demo-data';

/** What the workspace shows beyond the usual: a card preset and a cancelled substitution. */
export function fill({ seed, add, people }: DataContext): void {
  const cards = [
    { id: 'night', visible: true, locked: false },
    { id: 'habits', visible: true, locked: true },
    { id: 'calorieCompact', visible: false, locked: false },
  ];
  const preset = { id: seed.id('dashboard-preset'), client_id: people.clients[1]?.id, cards };
  if (preset.client_id) add('client_dashboard_settings', preset, seed.instant(-20));

  const [, absent, substitute] = people.trainers;
  if (!absent || !substitute) return;
  add(
    'trainer_substitutions',
    {
      id: seed.id('substitution', 'cancelled'),
      absent_trainer_id: substitute.id,
      substitute_trainer_id: absent.id,
      starts_at: new Date(seed.time(14)).toISOString(),
      ends_at: new Date(seed.time(18, 23, 59)).toISOString(),
      status: 'cancelled',
      reason: 'Wettkampfreise',
      notes: 'Der Wettkampf wurde verschoben.',
    },
    seed.instant(-6),
  );
}
