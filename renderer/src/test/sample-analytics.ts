/*
 * Builds a complete analytics record for tests from a fixed, almost wholly empty one. A test
 * passes only the figures it cares about; these are laid over the base level by level, so siblings
 * of a changed figure keep their values. The merge copies the objects it changes and writes to
 * none, which lets all results start from the same constant.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { asRecord, isRecord } from '@shared/core/guards';

/**
 * Every key becomes optional at each depth, but a list must be given whole, since its elements are
 * not merged. Plain values and null pass through the recursion unchanged, because a mapped type
 * over a primitive is that primitive.
 */
type Changes<T> = {
  readonly [K in keyof T]?: T[K] extends readonly unknown[] ? T[K] : Changes<T[K]>;
};

/**
 * Walks only the keys present in `changes`. With `{ engagement: { score: 40 } }` the inner call
 * returns the base's engagement with score 40 and `isNewAccount` still true, and the outer call
 * puts that object in place of the old one.
 */
function merged<T>(base: T, changes: unknown): T {
  const entries = Object.entries(asRecord(changes)).map(([key, value]) => [
    key,
    isRecord(value) ? merged(asRecord(base)[key], value) : value,
  ]);
  // The changes are spread last so that they win. Branches without a change are still the base's
  // own objects, shared between results, so a test must not modify what it receives.
  return { ...base, ...Object.fromEntries(entries) };
}

/**
 * One object stands in several places of the record below. Changing one of them through `merged`
 * leaves the others as they are, because the merge makes a new object there.
 */
const FLAT = { current: 0, previous: 0, change: 0, changePercent: 0, direction: 'stable' } as const;
const NONE = { metricsCount: 0, improving: 0, stable: 0, declining: 0 };

/**
 * The annotation makes the type check fail here when the analytics type gains a required field.
 * The fixed `lastUpdated` keeps results equal from run to run.
 */
const NEW_CLIENT: ClientAnalytics = {
  clientId: 'client-1',
  clientName: 'Kim Muster',
  lastHealthSyncAt: null,
  hasWorkoutPlan: false,
  activePlanCount: 0,
  lastUpdated: '2026-03-01T12:00:00Z',
  engagement: {
    score: 0,
    hasData: false,
    isNewAccount: true,
    isExcused: false,
    weightUsed: 0,
    trend: 'stable',
    weeklyScores: [],
    components: {
      workoutCompletion: null,
      progressTracking: 0,
      goalAchievement: null,
      planAdherence: null,
    },
  },
  workout: {
    summary: {
      totalSessions: 0,
      totalSessions30d: 0,
      totalSessions90d: 0,
      avgSessionsPerWeek: FLAT,
      adherenceRate: 0,
    },
    volume: { totalVolume: 0, avgVolumePerSession: FLAT, volumeTrend: [], volumeByMuscleGroup: [] },
    intensity: { avgIntensity: FLAT, intensityTrend: [], personalRecords: [], recentPRs: [] },
    patterns: {
      avgSessionDuration: 0,
      preferredDays: [],
      preferredTimes: [],
      restDayPattern: 0,
      incompleteWorkouts: 0,
    },
  },
  nutrition: {
    activePlans: 0,
    totalPlans: 0,
    planTypes: { singleDay: 0, weekly: 0, custom: 0 },
    adherence: {},
    daysWithActivePlan: 0,
    planChangeFrequency: 0,
  },
  supplements: { activeSupplements: 0, totalPlans: 0, supplementsByCategory: [], adherence: {} },
  progress: {
    summary: {
      metricsTracked: 0,
      totalEntries: 0,
      avgEntriesPerWeek: 0,
      longestStreak: 0,
      currentStreak: 0,
      isWithheld: false,
    },
    trends: [],
    categories: {
      bodyWeight: NONE,
      bodyComposition: NONE,
      measurements: NONE,
      performance: NONE,
      wellness: NONE,
    },
    highlights: { biggestImprovements: [], concerningDeclines: [], stagnant: [] },
  },
  goals: {
    summary: { totalGoals: 0, inProgress: 0, completed: 0, onHold: 0, completionRate: 0 },
    milestones: { total: 0, completed: 0, upcoming: 0, overdue: 0 },
    progress: { goalsOnTrack: 0, goalsAtRisk: 0, avgProgressPercent: 0 },
    timing: { avgTimeToCompletion: 0, avgProgressVelocity: 0 },
    categories: [],
  },
  communication: {
    notes: { total: 0, last30Days: 0, avgNotesPerMonth: 0 },
    messages: { total: 0, last30Days: 0, avgMessagesPerWeek: 0, avgResponseTime: 0 },
    engagement: { clientResponsiveness: 0, trainerResponseRate: 0 },
  },
  contract: { status: 'none', startDate: null, daysActive: 0, isOpen: false, autoRenew: false },
  risks: [],
  riskLevel: 'low',
  streaks: [],
  achievements: [],
};

export type AnalyticsChanges = Changes<ClientAnalytics>;

/** The figures of a client who has done nothing yet, but for `changes`. */
export const sampleAnalytics = (changes: AnalyticsChanges = {}) => merged(NEW_CLIENT, changes);
