/*
 * Adds three unrelated rows for special states of the workspace. Clients and trainers are picked
 * by their position in the lists, and a row is left out when nobody holds that position.
 */
import type { DataContext } from './demo-data';

/** What the workspace shows beyond the usual: a card preset, a locked goal, a cancelled substitution. */
export function fill({ seed, add, people }: DataContext): void {
  const cards = [
    { id: 'night', visible: true, locked: false },
    { id: 'habits', visible: true, locked: true },
    { id: 'calorieCompact', visible: false, locked: false },
  ];
  const preset = { id: seed.id('dashboard-preset'), client_id: people.clients[1]?.id, cards };
  if (preset.client_id) add('client_dashboard_settings', preset, seed.instant(-20));

  // The eighth client shares no health data.
  const withoutConsent = people.clients[7];
  // This goal has `consent_missing` as its state, and its start and current value are 0. The
  // linked metric keys are stored as JSON text, not as a list.
  if (withoutConsent) {
    add(
      'client_goals',
      {
        id: seed.id('locked-goal'),
        user_id: withoutConsent.id,
        contract_id: withoutConsent.contractId,
        title: 'Zielgewicht erreichen',
        category: 'progress',
        status: 'active',
        goal_kind: 'standard',
        unit: 'kg',
        start_value: 0,
        current_value: 0,
        target_value: 72,
        linked_metric_keys: '["body_weight"]',
        consent_state: 'consent_missing',
        entry_date: seed.day(-10),
        deadline: seed.day(80),
      },
      seed.instant(-10),
    );
  }

  // Skips the first trainer. The row below swaps the two roles: the third trainer is away and the
  // second steps in, from day 14 to the last minute of day 18.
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
