/*
 * Picks the few most pressing facts about a client and makes a chip of each. Counts of days go
 * through a table of limits, where a group yields at most one chip, and the risks yield at most
 * one more. The priorities then decide the order and which chips are dropped beyond the limit. The
 * result carries text keys and counts, not finished sentences.
 */
import type { ClientAnalytics, RiskIndicator } from '@shared/analytics/client-analytics';
import type { IconName } from '@/components/ui/uicon';

type Tone = 'danger' | 'warning' | 'info';
type Step = readonly [days: number, text: string, tone: Tone, priority: number];

const MAX_CHIPS = 5;

/** The first step of a group that applies makes its chip. */
const STEPS = {
  workout: [
    [7, 'noWorkoutDays', 'danger', 90],
    [4, 'lastWorkoutAgo', 'warning', 60],
  ],
  checkIn: [
    [14, 'noCheckInDays', 'danger', 85],
    [7, 'sinceLastCheckIn', 'warning', 55],
  ],
  chat: [
    [7, 'noChatDays', 'warning', 70],
    [3, 'sinceLastMessage', 'info', 30],
  ],
  notes: [[14, 'noNotesDays', 'info', 25]],
  contractEnd: [
    [7, 'contractEnds', 'danger', 95],
    [21, 'contractEnds', 'warning', 50],
  ],
} as const satisfies Record<string, readonly Step[]>;

/**
 * The union of the literal rows above, which limits a chip's text to the names used there.
 */
type KnownStep = (typeof STEPS)[keyof typeof STEPS][number];

/** An observed gap or date. No chip gives advice. */
export type NextAction = {
  readonly icon: IconName;
  readonly tone: Tone;
  readonly priority: number;
} & ({ readonly text: KnownStep[1]; readonly count: number } | { readonly risk: RiskIndicator });

/**
 * Takes the first step whose limit is met, so a group must list its more urgent step first. With 7
 * days since a workout the limit 7 matches; with 6 it falls through to 4; with 3 there is no chip.
 */
function dayChip(
  icon: IconName,
  steps: readonly KnownStep[],
  count: number | undefined,
  applies = (days: number, limit: number) => days >= limit,
): NextAction[] {
  // Tests the type, not truthiness: 0 days left on a contract is a valid count and gets a chip.
  if (typeof count !== 'number') return [];
  const step = steps.find(([limit]) => applies(count, limit));
  return step ? [{ icon, count, text: step[1], tone: step[2], priority: step[3] }] : [];
}

function riskChip(risks: readonly RiskIndicator[]): NextAction[] {
  // The earliest risk of a severity wins, so the order of the incoming list matters among equals.
  // Severities below 'high' make no chip.
  const first = (level: RiskIndicator['severity']) =>
    risks.find(({ severity }) => severity === level);
  const risk = first('critical') ?? first('high');
  if (!risk) return [];
  const isCritical = risk.severity === 'critical';
  return [
    {
      icon: 'alert-triangle',
      risk,
      tone: isCritical ? 'danger' : 'warning',
      priority: isCritical ? 100 : 65,
    },
  ];
}

export function deriveNextActions(analytics: ClientAnalytics): NextAction[] {
  const { workout, progress, communication, contract, risks } = analytics;
  // A contract that isn't active has no end worth announcing, whatever days it still holds.
  const daysLeft = contract.status === 'active' ? contract.daysRemaining : undefined;
  // Days left count down, unlike the gaps, so the contract turns the comparison round: 21 days
  // match the second step and 22 none.
  return [
    ...dayChip('dumbbell', STEPS.workout, workout.summary.daysSinceLastWorkout),
    ...dayChip('ruler', STEPS.checkIn, progress.summary.daysSinceLastEntry),
    ...dayChip('chat', STEPS.chat, communication.messages.daysSinceLastMessage),
    ...dayChip('pencil', STEPS.notes, communication.notes.daysSinceLastNote),
    ...dayChip('calendar', STEPS.contractEnd, daysLeft, (days, limit) => days <= limit),
    ...riskChip(risks),
  ]
    .sort((a, b) => b.priority - a.priority)
    .slice(0, MAX_CHIPS);
}
