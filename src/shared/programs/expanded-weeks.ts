import type { StudioBlock, StudioWeek } from './studio-source';

export interface ExpandedWeek {
  /** From 1, in the whole program. */
  readonly number: number;
  readonly week: StudioWeek;
  readonly block: StudioBlock;
  /** How many weeks of the block come before it, with their repetitions. */
  readonly weeksIntoBlock: number;
}

/** Every week that the client trains, with each repetition of a block. */
export const expandedWeeks = (blocks: readonly StudioBlock[]): ExpandedWeek[] =>
  blocks
    .flatMap((block) =>
      Array.from({ length: block.repeat }, () => block.weeks)
        .flat()
        .map((week, weeksIntoBlock) => ({ block, week, weeksIntoBlock })),
    )
    .map((each, index) => ({ ...each, number: index + 1 }));
