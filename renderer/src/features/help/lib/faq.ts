/**
 * Groups the FAQ entries by category, as keys without any text; as const keeps each key as a
 * literal type.
 */
export const FAQ_META = [
  { category: 'gettingStarted', entries: ['addClient', 'darkMode'] },
  { category: 'contracts', entries: ['renewContract', 'retention'] },
  { category: 'goals', entries: ['weightGoal', 'goalContract'] },
  { category: 'sync', entries: ['changesVanish', 'offline'] },
  { category: 'alerts', entries: ['alertThreshold', 'wrongAlerts'] },
  { category: 'account', entries: ['changeEmail', 'exportData'] },
] as const;
