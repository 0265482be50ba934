/*
 * Lets a program be adopted for a client from a chosen start or race day. The day and the client's
 * language make up a request, the request is previewed, and submitting sends that same request.
 * The proposed day follows the client's plans until one is typed. A changed day or language
 * replaces the request, and with it the preview, while the submit button waits for preview data.
 */
import { sum } from '@shared/core/numbers';
import { addDays, isoWeekday } from '@shared/days/civil-day';
import type { ProgramAdoptionInput } from '@shared/programs/program-adoption';
import type { ProgramPlan } from '@shared/programs/program-snapshot';
import type { ProgramTemplate } from '@shared/programs/program-template';
import { joinFacts } from '@shared/text/join-facts';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input } from '@/components/ui';
import { PlansThatGoOn } from '@/features/plans/components/plans-that-go-on';
import { useLongPastHint } from '@/features/plans/hooks/use-long-past-hint';
import { useNextStart } from '@/features/plans/hooks/use-next-start';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientLanguage } from '@/hooks/use-client-language';
import { focusForm } from '@/hooks/use-editor-focus';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { isWholeDay } from '@/lib/editors/unreadable-entry';
import { formatCalendarDate, formatWeekday } from '@/lib/format';
import { friendlyError } from '@/lib/friendly-error';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAdoptProgram, useProgramAdoptions } from '../hooks/use-program-adoptions';
import { assignedBefore } from '../lib/assigned-before';

/** Mo, Mi, Fr: the days of the week on which a phase is trained. */
function weekdaysOf(plans: readonly ProgramPlan[]): string {
  // Workouts without fixed dates add nothing. flatMap builds a new array, so sorting it in place
  // below leaves the snapshot untouched.
  const days = plans.flatMap(({ workouts }) =>
    workouts.flatMap(({ specific_dates }) => specific_dates ?? []),
  );
  const inWeek = days.sort((a, b) => isoWeekday(a) - isoWeekday(b));
  // A Set keeps the order of insertion, so sorting first puts Monday in front. A Wednesday and two
  // Mondays become Monday, Wednesday.
  return [...new Set(inWeek.map((day) => formatWeekday(day)))].join(', ');
}

interface AdoptionFormProps {
  clientId: string;
  contractId: string;
  template: ProgramTemplate;
  onClose: () => void;
}

export function AdoptionForm({ clientId, contractId, template, onClose }: AdoptionFormProps) {
  const { t } = useTranslation();
  const { today } = useClientDay(clientId);
  const firstDay = useNextStart(clientId);
  // The anchor is also the name of the request's field that holds the day, so the same input
  // serves as race day or start day.
  const isRace = template.anchor === 'race_date';
  const locale = useClientLanguage(clientId);
  // Fixed for one filled form, so that a repeated click adopts once.
  const requestFor = (day: string): ProgramAdoptionInput => ({
    operation_id: crypto.randomUUID(),
    adopted_at: new Date().toISOString(),
    template_id: template.id,
    content_version: template.content_version,
    locale,
    ...(isRace ? { race_date: day, not_before: firstDay } : { start_date: day }),
  });
  // Undefined until the user types. An emptied field is an empty text, which ?? keeps, so the
  // proposal does not come back on its own.
  const [typedDay, setDay] = useState<string>();
  // The first race for which the whole programme can still be trained.
  const daysToRace = sum(template.phases.map(({ weeks }) => weeks)) * 7 - 1;
  // For a race, ten weeks give 10 * 7 - 1 = 69 days: from 6 April to 14 June, both included.
  const day = typedDay ?? addDays(firstDay, isRace ? daysToRace : 0);
  // Built by a function so that the id and the time are created once, not in each render.
  const [request, setRequest] = useState(() => requestFor(day));
  // Setting state while rendering makes React render again at once with the new request. That
  // request matches the day and the language, so the condition is then false and there is no loop.
  if (request[template.anchor] !== day || request.locale !== locale) setRequest(requestFor(day));
  // A race may be today but not earlier. A start in the past is no error here.
  const problem = !isWholeDay(day)
    ? t('programs.dateRequired')
    : isRace && day < today && t('programs.raceInPast');
  // Keyed by the operation's id, so an answer belongs to exactly one request and a late one for an
  // earlier day cannot show up under the new day. Ids are not reused, hence nothing is kept once
  // it is out of use.
  const preview = useIpcQuery(
    queryKeys.programs.preview(request.operation_id),
    () => ipc.programs.preview(contractId, request),
    {
      enabled: !problem,
      gcTime: 0,
      meta: { background: true },
    },
  );
  const adoption = useAdoptProgram(contractId);
  // Matches by template across its versions, and leaves out failed adoptions. Undefined until the
  // adoptions are loaded.
  const earlier = useProgramAdoptions(contractId).data?.flatMap(({ status, program }) =>
    program.snapshot.source.id === template.id && status !== 'failed' ? program.snapshot : [],
  );

  return (
    <form
      ref={focusForm}
      aria-label={t('programs.adopt')}
      noValidate
      className="grid grid-cols-3 items-start gap-4 pt-3"
      onSubmit={(event) => {
        event.preventDefault();
        // The form closes only on success. After a failure it keeps the same request, so
        // submitting again repeats the same operation_id unless the day or language has changed.
        adoption.mutate(request, { onSuccess: onClose });
      }}
    >
      <Input
        type="date"
        label={t(`programs.${template.anchor}`)}
        value={day}
        error={problem || (preview.error ? friendlyError(preview.error) : undefined)}
        hint={useLongPastHint(day) || assignedBefore(t, earlier)}
        onChange={({ target }) => setDay(target.value)}
      />
      <ul className="col-span-2">
        {preview.data?.snapshot.phases.map(({ id, name, start_date, end_date, plans }) => (
          <li key={id} className="flex justify-between gap-4 leading-7">
            {joinFacts(name, weekdaysOf(plans))}
            <span className="figures text-foreground-muted">{`${formatCalendarDate(start_date)} – ${formatCalendarDate(end_date)}`}</span>
          </li>
        ))}
      </ul>
      <div className="col-span-3 empty:hidden">
        <PlansThatGoOn clientId={clientId} from={preview.data?.snapshot.start_date ?? today} />
      </div>
      <FormButtons
        submitLabel={t('programs.adopt')}
        isSaving={adoption.isPending}
        disabled={!preview.data}
        onCancel={onClose}
      />
    </form>
  );
}
