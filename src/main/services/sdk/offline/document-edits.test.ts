/*
 * Plays through two people changing the same period of a row, for the tables whose joined columns
 * are a pair of days. What `rebased` shows and hands back as lost is compared, as text, with an
 * outcome worked out here from the three periods.
 */
import { joinedColumnsOf, tableNames } from '@shared/sdk/generated/tables';
import { expect, it } from 'vitest';
import { rebased } from './document-edits';

type Period = readonly [from: string | null, to: string | null];

const DAYS = [null, '2026-03-01', '2026-03-02'];
const isInOrder = ([from, to]: Period) => !from || !to || from <= to;
const PERIODS = DAYS.flatMap((from) => DAYS.map((to): Period => [from, to])).filter(isInOrder);
/**
 * Eight periods are in order, so this makes 8 × 8 × 8 × 2 = 1024 meetings. The minute puts their
 * version before or after the own edit of minute 2.
 */
const MEETINGS = PERIODS.flatMap((base) =>
  PERIODS.flatMap((own) =>
    PERIODS.flatMap((theirs) => [1, 3].map((minute) => ({ base, own, theirs, minute }))),
  ),
);

const isDay = (column: string) => /_(date|from|until)$/.test(column);
const periods = tableNames.flatMap((table) =>
  joinedColumnsOf(table).flatMap(([from = '', to = '']) =>
    isDay(from) && isDay(to) ? [[table, from, to] as const] : [],
  ),
);

/** What two people make of a period, and what the one who comes second is asked about. */
function meet([table, from, to]: (typeof periods)[number], meeting: (typeof MEETINGS)[number]) {
  const row = (period: Period, minute: number) => ({
    [from]: period[0],
    [to]: period[1],
    updated_at: `2026-03-01T10:0${minute}:00.000Z`,
  });
  const data = row(meeting.own, 2);
  const merged = rebased({
    ...{ id: 'a', table, operation: 'update', timestamp: data.updated_at, retryCount: 0, data },
    ...{ base: row(meeting.base, 0), theirs: row(meeting.theirs, meeting.minute) },
  });
  const lost = merged?.lost?.data;
  return `${[merged?.shown[from], merged?.shown[to]]}; ${lost ? [lost[from], lost[to]] : ''}`;
}

it.each(periods)(
  'lets two people make no period of %s that neither wants: %s, %s',
  (...columns) => {
    const wrong = MEETINGS.filter((meeting) => {
      const { base, own, theirs } = meeting;
      const [isFromMine, isToMine] = [own[0] !== base[0], own[1] !== base[1]];
      const both: Period = [isFromMine ? own[0] : theirs[0], isToMine ? own[1] : theirs[1]];
      const isDisputed =
        (isFromMine && theirs[0] !== base[0]) || (isToMine && theirs[1] !== base[1]);
      // From an open base, an own start on 2026-03-02 and their end on 2026-03-01 dispute nothing,
      // yet joined they end before they begin: theirs has to be shown and the own period handed
      // back.
      const [joined, asked] = [`${both}; `, `${theirs}; ${own}`];
      const isOwn = `${own}` === `${both}`;
      const right = isDisputed || !isInOrder(both) ? [asked, ...(isOwn ? [joined] : [])] : [joined];
      return !right.includes(meet(columns, meeting));
    });
    expect(wrong).toEqual([]);
  },
);
