/*
 * Creates or edits a task generator in one draft form. The opened generator, or a set of defaults,
 * becomes form values; the groups of fields share the `form` object and change those values; a
 * save then creates from all of them or updates with the differences. A failed save passes through
 * `fail`, which reports it and keeps it rejected, so the dialog stays open. `personal` reduces the
 * form to what the user's own reminder needs.
 */
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { Input, Select } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useOpened } from '@/hooks/use-entity';
import { changedFields } from '@/lib/changed-fields';
import { screenTab } from '@/lib/tabs/tab-requests';
import { useAuthStore } from '@/stores/auth-store';
import { openTab } from '@/stores/layout-store';
import {
  StaleRuleError,
  useCreateTaskGenerator,
  useUpdateTaskGenerator,
} from '../../hooks/use-task-generators';
import {
  FIRST_TIME,
  type TaskGeneratorFormData,
  taskGeneratorFormSchema,
  toGeneratorFormData,
} from '../../lib/generator-form';
import {
  SCHEDULE_TYPES,
  type TaskGeneratorListItem,
  toTaskGeneratorListItem,
} from '../../lib/generator-model';
import { recurringTaskSourceKey } from '../../lib/personal-recurring';
import { formProblems, MAX_TITLE_LENGTH } from '../../lib/task-forms';
import { toastAndRethrow } from '../../lib/toast-and-rethrow';
import { FormDialog } from '../form-dialog';
import { ScheduleFields } from './schedule-fields';
import { AssignmentFields, TaskFields } from './task-fields';
import { TriggerFields } from './trigger-fields';

interface GeneratorDialogProps {
  /** Null for a new one. */
  opened: TaskGeneratorListItem | null;
  /** The user's own reminder: recurring, personal and assigned to them alone. */
  personal: boolean;
  /** The client that a new generator starts with. */
  clientId?: string;
  /**
   * Runs after a successful save as well as on discard.
   */
  onClose: () => void;
}

export function GeneratorDialog({ opened, personal, clientId, onClose }: GeneratorDialogProps) {
  const { t } = useTranslation();
  const userId = useAuthStore((auth) => auth.userId);
  const create = useCreateTaskGenerator();
  const update = useUpdateTaskGenerator();
  // Null means create, anything else update. The form starts from this value, while the source key
  // in `write` is taken from `opened`, the rule as it was handed to the dialog.
  const generator = useOpened('taskGenerators', opened, toTaskGeneratorListItem);

  /** The board shows nothing of it until its first task is due. */
  function announce(): void {
    toast.success(t('taskGenerators.created'), {
      action: {
        label: t('tasks.sidebar.generators'),
        onClick: () => openTab(screenTab('task-generators', 'tasks.sidebar.generators')),
      },
    });
  }
  function write(values: TaskGeneratorFormData, before: TaskGeneratorFormData) {
    // `parse` throws on values the schema refuses, so `create` is not reached with them. Only a
    // personal one is announced, and only after the create has resolved.
    if (!generator)
      return create(taskGeneratorFormSchema.parse(values)).then(() => personal && announce());
    // Identifies the personal rule that the user opened, so that a change elsewhere can be told.
    // Other generators pass undefined and are not held to it.
    const sourceKey = personal ? recurringTaskSourceKey(opened) : undefined;
    // Gets the differences from `before` instead of the whole form: after a renaming, the name is
    // sent and the other fields are left as stored.
    return update(generator.id, changedFields(values, before), sourceKey, before);
  }
  // Has to throw on both paths: the caller passes it to `then`, and a normal return would turn the
  // failed save into a successful one. `toastAndRethrow` ends the call for other errors, so only a
  // stale rule reaches the second toast.
  function fail(error: unknown): never {
    if (!(error instanceof StaleRuleError)) toastAndRethrow(error);
    toast.error(t('taskGenerators.stale'));
    throw error;
  }
  // A new generator starts active, at `FIRST_TIME` and with notification on. `||` turns an empty
  // `clientId` into null as well as a missing one. For a personal one the user is set as assignee
  // here, because `AssignmentFields` is not rendered for it.
  const form = useDraftForm({
    initial: toGeneratorFormData(
      generator ??
        toTaskGeneratorListItem({
          is_active: true,
          client_id: clientId || null,
          schedule_config: { time_of_day: FIRST_TIME },
          task_template: { notification_on_generation: true },
          assignment_rules: personal ? { user_ids: [userId] } : {},
        }),
    ),
    // A personal rule that has changed elsewhere is refused as a whole.
    shared: personal ? [] : ['name', 'description', 'title_template', 'description_template'],
    // The same schema that `write` parses with, so the messages in the form and the check before a
    // create follow the same rules.
    validate: (values) => formProblems(taskGeneratorFormSchema, values),
    // Closes only after `write` has resolved; a rejection goes to `fail` and skips `onClose`.
    save: (values, before) => write(values, before).then(onClose, fail),
    discard: onClose,
    savesOnClose: generator !== null,
  });
  const { values, field, change } = form;

  // The type switches between trigger and schedule fields, both on the same draft. An existing
  // generator without a creator passes undefined as `creatorId`, not the current user; only a new
  // one counts as the user's own.
  return (
    <FormDialog
      createLabel={
        !generator && t(personal ? 'taskGenerators.createPersonal' : 'taskGenerators.create')
      }
      size="wide"
      form={form}
      onClose={onClose}
    >
      <div className="grid auto-cols-fr grid-flow-col gap-3">
        <Input label={t('common.name')} maxLength={MAX_TITLE_LENGTH} {...field('name')} />
        {!personal && (
          <Select
            label={t('common.type')}
            options={SCHEDULE_TYPES.map((value) => ({
              value,
              label: t(`taskGenerators.options.${value}`),
            }))}
            {...field('schedule_type')}
          />
        )}
      </div>
      {!personal && <Input label={t('common.description')} {...field('description')} />}
      {values.schedule_type === 'triggered' ? (
        <TriggerFields form={form} />
      ) : (
        <ScheduleFields
          form={form}
          personal={personal}
          creatorId={generator ? (generator.creatorId ?? undefined) : userId}
        />
      )}
      <TaskFields form={form} />
      {!personal && <AssignmentFields form={form} />}
      <div className="flex gap-6">
        <Checkbox
          label={t('common.active')}
          checked={values.is_active}
          onChange={({ target }) => change({ is_active: target.checked })}
        />
        <Checkbox
          label={t('taskGenerators.notify')}
          // Assignees hear of every task unless it says otherwise.
          checked={values.notification_on_generation ?? true}
          onChange={({ target }) => change({ notification_on_generation: target.checked })}
        />
      </div>
    </FormDialog>
  );
}
