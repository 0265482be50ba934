/*
 * Lists the task generators as cards, each with a line of facts on when it runs, for whom and for
 * which clients. The search text goes to the query hook, which returns the items to show. From a
 * card the user can open the dialog for editing or the list of past runs. Trainers get the
 * personal variant, in which generators other than their own personal ones are locked. The facts
 * differ by kind: a triggered generator shows its trigger and thresholds, a scheduled one its
 * rhythm and next day.
 */
import { isFiniteNumber } from '@shared/core/guards';
import type { TFunction } from 'i18next';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button } from '@/components/ui';
import { useTodayIn } from '@/hooks/use-client-day';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { enumLabel } from '@/lib/enum-label';
import { formatDate, formatUpTo } from '@/lib/format';
import { useAuthStore } from '@/stores/auth-store';
import { CardPage } from '../components/card-page';
import { GeneratorDialog } from '../components/generators/generator-dialog';
import { GeneratorRuns } from '../components/generators/generator-runs';
import { useClientsOfLabel } from '../hooks/use-clients-of-label';
import { useScheduleZone } from '../hooks/use-schedule-zone';
import { useDeleteTaskGenerator, useTaskGenerators } from '../hooks/use-task-generators';
import { generatorTarget, type TaskGeneratorListItem } from '../lib/generator-model';
import { nextRunDay } from '../lib/next-run';
import { isOwnPersonalRecurringTask } from '../lib/personal-recurring';
import { weekdayName } from '../lib/task-look';
import { getTriggerType } from '../lib/trigger-registry';

export function TaskGeneratorsPage() {
  const { t } = useTranslation();
  const { userId, companyId, role } = useAuthStore();
  const [search, setSearch] = useState('');
  // Undefined means closed, null a new generator and an item an edit. The runs below need no such
  // third state, as they are only opened for an existing generator.
  const [edited, setEdited] = useState<TaskGeneratorListItem | null>();
  const [inspected, setInspected] = useState<TaskGeneratorListItem>();
  const { generators, ...query } = useTaskGenerators({ search });
  // Changes the label for creation, the locking of cards and the form in the dialog.
  const personal = role === 'trainer';
  return (
    <CardPage
      title={t('tasks.sidebar.generators')}
      table="task_generators"
      createLabel={t(personal ? 'taskGenerators.createPersonal' : 'taskGenerators.create')}
      emptyText={t('taskGenerators.empty')}
      search={search}
      onSearch={setSearch}
      items={generators}
      query={query}
      nameOf={({ name }) => name}
      iconOf={({ scheduleType }) => (scheduleType === 'triggered' ? 'lightning' : 'repeat')}
      isLocked={(item) => personal && !isOwnPersonalRecurringTask(item, userId, companyId)}
      renderBody={(item) => <GeneratorFacts item={item} onInspect={() => setInspected(item)} />}
      onEdit={setEdited}
      deleteTexts={({ name }) => ({
        message: t('tasks.smartLists.deleteConfirmMessage', { name }),
      })}
      onDelete={useDeleteTaskGenerator()}
    >
      {edited !== undefined && (
        <GeneratorDialog opened={edited} personal={personal} onClose={() => setEdited(undefined)} />
      )}
      {inspected && <GeneratorRuns generator={inspected} onClose={() => setInspected(undefined)} />}
    </CardPage>
  );
}

/**
 * Names the rhythm in words. A weekly generator with an interval of 2 gets the text for every 2
 * weeks. An interval of 1, a missing one (NaN) or text that is no number fails the comparison and
 * gets the plain label. A custom frequency keeps its plain label whatever its interval is.
 */
function describeFrequency(item: TaskGeneratorListItem, t: TFunction): string {
  const { scheduleFrequency: frequency, scheduleConfig } = item;
  const count = Number(scheduleConfig.interval);
  return count > 1 && frequency !== 'custom'
    ? t('rrule.desc.everyN', { count, unit: t(`rrule.freqPlural.${frequency}`) })
    : t(`taskGenerators.options.${frequency}`);
}

/**
 * Collects the facts for either kind of generator before choosing between them, because hooks must
 * run in the same order on every render.
 */
function GeneratorFacts({
  item,
  onInspect,
}: {
  item: TaskGeneratorListItem;
  onInspect: () => void;
}) {
  const { t, i18n } = useTranslation();
  const nameOf = useColleagueNameResolver();
  const { scheduleFrequency: frequency, assignmentType } = item;
  // Builds the lists for all three kinds of assignment and picks one by key. The text for
  // unassigned is wrapped in an array so that the result can be joined like the others.
  const assignees = {
    specific_users: item.assigneeUserIds.map(nameOf),
    role: item.assigneeRoles.map((role) => enumLabel(t, 'roleHolders', role)),
    unassigned: [t('taskGenerators.options.unassigned')],
  }[assignmentType];
  // The zone comes from the generator's creator and not from the viewer. Today and the next run
  // must use the same zone, or the day could be off by one around midnight.
  const zone = useScheduleZone(item.creatorId);
  const next = nextRunDay(item, useTodayIn(zone), zone);
  const isTriggered = item.scheduleType === 'triggered';
  const trigger = getTriggerType(item.triggerType);
  // Stays undefined when the trigger type is not known. A threshold without a finite number
  // returns an empty array, which flatMap drops, so no label appears without its value.
  const thresholds = trigger?.thresholdFields.flatMap(({ name, unit }) => {
    const value = item.triggerThresholds[name];
    if (!isFiniteNumber(value)) return [];
    const label = t(`taskGenerators.thresholdFields.${name}`);
    // The number is shown in formatted form, but the unit gets the raw value as its count, which
    // picks singular or plural.
    return `${label}: ${formatUpTo(value, 1)} ${t(`taskGenerators.units.${unit}`, { count: value })}`;
  });
  const clientsOfAuthor = useClientsOfLabel(item.creatorId);
  const clientNameOf = usePersonNameResolver();
  // Picks the text by the generator's target. No clients gives null, which is left out when the
  // facts are joined.
  const clients = {
    none: null,
    single_client: clientNameOf(item.clientId),
    assigned: clientsOfAuthor,
    all_clients: t('taskGenerators.options.all_clients'),
  }[generatorTarget(item.targetMode, item.scheduleConfig.client_scope)];
  // Weekly days are numbers that need a name in the current language. For other frequencies the
  // day is shown as it is stored.
  const days = item.scheduleDays.map((day) =>
    frequency === 'weekly' ? weekdayName(day, i18n.language) : day,
  );
  // Entries may be false, null, undefined or empty, and the filter below removes them before
  // joining. A generator without days thus leaves no gap between two dots. An unknown trigger
  // shows its raw type, and it also gets the note that it is not evaluated, because the optional
  // chain gives undefined.
  const facts = isTriggered
    ? [
        trigger ? t(`taskGenerators.triggers.${trigger.key}`) : item.triggerType,
        ...(thresholds ?? []),
        !trigger?.implemented && t('taskGenerators.notEvaluated'),
      ]
    : [
        describeFrequency(item, t),
        days.join(', '),
        item.scheduleTimeOfDay,
        clients,
        next && t('taskGenerators.next', { date: formatDate(next) }),
      ];
  return (
    <>
      <span className="w-full">{facts.filter(Boolean).join(' · ')}</span>
      <span className="w-full">
        {t('tasks.detail.assignees')}: {assignees.join(', ')}
      </span>
      <Badge variant={item.isActive ? 'success' : 'default'}>
        {t(item.isActive ? 'common.active' : 'common.paused')}
      </Badge>
      {t('taskGenerators.generated', { count: item.totalGenerated })}
      <Button size="sm" variant="secondary" className="ml-auto" onClick={onInspect}>
        {t(isTriggered ? 'taskGenerators.runsAndExceptions' : 'taskGenerators.runs')}
      </Button>
    </>
  );
}
