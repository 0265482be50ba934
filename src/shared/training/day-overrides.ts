export const DAY_OVERRIDE_FEATURES = ['workout', 'nutrition', 'supplement', 'survey'] as const;
export type DayOverrideFeature = (typeof DAY_OVERRIDE_FEATURES)[number];

export const DAY_OVERRIDE_MODES = ['skip', 'replace', 'note'] as const;
export type DayOverrideMode = (typeof DAY_OVERRIDE_MODES)[number];

export const MAX_VACATION_DAYS = 366;
