/** Strongest first. */
export const MUSCLE_ROLES = ['primary', 'secondary', 'stabilizer'] as const;
export type MuscleRole = (typeof MUSCLE_ROLES)[number];

/** The higher rank wins when a muscle appears in several roles. */
export const ROLE_RANK: Readonly<Record<MuscleRole, number>> = {
  primary: 3,
  secondary: 2,
  stabilizer: 1,
};

/** The engagement in percent of a muscle that has a role but no figure. */
export const ROLE_PERCENT: Readonly<Record<MuscleRole, number>> = {
  primary: 75,
  secondary: 45,
  stabilizer: 15,
};

/** The engagement in percent from which a muscle has the role. */
const ROLE_THRESHOLD = { primary: 60, secondary: 20 } as const;

export function roleForIntensity(percent: number): MuscleRole {
  if (percent >= ROLE_THRESHOLD.primary) return 'primary';
  return percent >= ROLE_THRESHOLD.secondary ? 'secondary' : 'stabilizer';
}
