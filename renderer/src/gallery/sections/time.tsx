/*
 * Lays out the date, schedule and recurrence controls as working samples, each in a `Specimen`
 * under its name. `Time` returns a fragment of four blocks, so arranging them in columns or rows
 * is left to whatever renders it. The editable controls take their value from outside: small
 * wrappers hold it in local state and pass the setter back as the change callback. Every `Editor`
 * therefore keeps a rule of its own, and an edit is gone once the sample unmounts. The viewers get
 * fixed rules, an empty one among them.
 */
import { type ReactNode, useState } from 'react';
import { type DateRange, DateRangePicker } from '@/components/ui/date-range-picker';
import { DayPicker, type EventCompletionStatus, type EventType } from '@/components/ui/day-picker';
import type { EventStatusMap } from '@/components/ui/day-picker-logic';
import { InlineDateField } from '@/components/ui/inline-date-field';
import { RRuleEditor, RRuleViewer, ScheduleSection } from '@/components/ui/rrule';
import { formatDate } from '@/lib/format';
import { dtstartFromDay } from '@/lib/rrule/rrule-utils';
import { Specimen } from '../specimen';

/**
 * The rules in `EVENTS` share this start, a Tuesday, so none of them has an occurrence before 1
 * September 2026.
 */
const SEPTEMBER = dtstartFromDay('2026-09-01');

export function Time() {
  return (
    <>
      <div className="flex flex-col gap-7">
        <Ranges />
        <Specimen name="RRuleEditor, collapsed">
          <Editor start="FREQ=WEEKLY;BYDAY=TU,TH" collapsible />
        </Specimen>
      </div>
      <Specimen name="RRuleEditor, weekly">
        <Editor start="FREQ=WEEKLY;BYDAY=MO,WE,FR;COUNT=12" timed />
      </Specimen>
      <div className="flex flex-col gap-7">
        <Specimen name="RRuleEditor, monthly">
          <Editor start="FREQ=MONTHLY;BYMONTHDAY=1,15" showEnd={false} />
        </Specimen>
        <Specimen name="ScheduleSection">
          <div className="flex flex-col gap-3">
            <ScheduleSection summary="Every day" times={['08:00', '20:00']}>
              <Editor start="FREQ=DAILY" />
            </ScheduleSection>
            <ScheduleSection summary="Every week Tu, Th">
              <Editor start="FREQ=WEEKLY;BYDAY=TU,TH" />
            </ScheduleSection>
          </div>
        </Specimen>
        <Dates />
      </div>
      <div className="flex flex-col gap-7">
        <Days />
        <Specimen name="RRuleViewer">
          <div className="flex flex-col items-start gap-3">
            <RRuleViewer value="FREQ=WEEKLY;BYDAY=TU,TH;UNTIL=20301231T235959Z" />
            <RRuleViewer variant="inline" value="FREQ=MONTHLY;BYDAY=1TU" />
            <RRuleViewer variant="detail" value="FREQ=WEEKLY;INTERVAL=2" anchorDay="2026-09-04" />
            <RRuleViewer variant="inline" value="" />
          </div>
        </Specimen>
      </div>
    </>
  );
}

function Ranges() {
  const [range, setRange] = useState<DateRange>({ from: '2026-09-04', to: '2026-09-10' });
  return (
    <Specimen name="DateRangePicker">
      <DateRangePicker value={range} onChange={setRange} />
    </Specimen>
  );
}

interface EditorProps {
  /**
   * Read on mount only, as the seed of the state. A different `start` passed later does not
   * replace the rule being edited.
   */
  start: string;
  /**
   * Without it the two time props are left out altogether, because spreading `undefined` or
   * `false` adds nothing.
   */
  timed?: boolean;
  showEnd?: boolean;
  collapsible?: boolean;
}

function Editor({ start, timed, showEnd, collapsible = false }: EditorProps) {
  const [rule, setRule] = useState(start);
  // Held by untimed editors too, since a hook can't be called conditionally. There nothing reads
  // it.
  const [time, setTime] = useState<string | null>('07:30');
  return (
    <RRuleEditor
      value={rule}
      onChange={setRule}
      showEnd={showEnd}
      collapsible={collapsible}
      {...(timed && { scheduledTime: time, onScheduledTimeChange: setTime })}
    />
  );
}

function Dates() {
  const [day, setDay] = useState<string | null>('2026-03-02');
  // Called as a function, not used as a component. A component defined in here would be a new type
  // on every render, and React would remount the field and lose its editing state.
  const row = (name: string, field: ReactNode) => (
    <div className="group grid h-8 grid-cols-[84px_1fr] items-center">
      <span className="text-foreground-muted">{name}</span>
      <div>{field}</div>
    </div>
  );
  // The day changes only after 400 ms, so the field has a pending save to show. Value and label
  // then change together, as both come from `day`.
  const save = async (next: string | null) => {
    await new Promise((resolve) => setTimeout(resolve, 400));
    setDay(next);
  };
  return (
    <Specimen name="InlineDateField">
      {row(
        'Start',
        <InlineDateField
          value={day}
          label={formatDate(day, 'No date')}
          ariaLabel="Edit start date"
          onSave={save}
        />,
      )}
      {row(
        'Never saves',
        <InlineDateField
          value="2026-12-21"
          label="21.12.2026"
          ariaLabel="Edit end date"
          min="2026-03-02"
          onSave={() => Promise.reject(new Error('refused'))}
        />,
      )}
    </Specimen>
  );
}

/**
 * The first two rules cover every day but Sunday, and a Wednesday has two events due, the
 * supplement and the habit.
 */
const EVENTS = [
  { rrule: 'FREQ=WEEKLY;BYDAY=TU,TH,SA', dtstart: SEPTEMBER, type: 'workout' },
  { rrule: 'FREQ=WEEKLY;BYDAY=MO,WE,FR', dtstart: SEPTEMBER, type: 'supplement' },
  { rrule: 'FREQ=WEEKLY;BYDAY=WE', dtstart: SEPTEMBER, type: 'habit' },
] as const;
const recorded = (...entries: [EventType, EventCompletionStatus][]) => new Map(entries);
/**
 * Keys are days written as numbers: 20260902 is 2 September 2026, the Wednesday with two events.
 * Due days without an entry, such as Friday the 4th, have nothing recorded.
 */
const RECORDED: EventStatusMap = new Map([
  [20260901, recorded(['workout', 'completed'])],
  [20260902, recorded(['supplement', 'completed'], ['habit', 'completed'])],
  [20260903, recorded(['workout', 'skipped'])],
]);

function Days() {
  const [day, setDay] = useState(() => dtstartFromDay('2026-09-08'));
  return (
    <Specimen name="DayPicker">
      <DayPicker value={day} onChange={setDay} events={EVENTS} eventStatus={RECORDED} />
    </Specimen>
  );
}
