export const HABIT_KINDS = ['build', 'quit', 'limit'] as const;
export const HABIT_SCHEDULE_KINDS = ['daily', 'weekdays', 'weekly_target', 'rrule'] as const;

export const arrayLiteral = (items: readonly (string | number)[]): string | null =>
  items.length > 0 ? `{${items.join(',')}}` : null;
