import { asRecord } from '@shared/core/guards';
import { create } from 'zustand';
import { createJSONStorage, persist } from 'zustand/middleware';
import { onAccountReset } from '@/stores/account-reset';
import { accountStorage } from '@/stores/account-storage';
import { joinOtherWindows } from '@/stores/follow-other-windows';

export const TRIGGER_TYPES = [
  'survey_completed',
  'task_due_soon',
  'new_contract',
  'client_missed_sessions',
  'client_inactive_days',
  'workout_completed',
] as const;
export const ACTION_TYPES = ['notify', 'assign_survey', 'create_task', 'send_message'] as const;

export type TriggerType = (typeof TRIGGER_TYPES)[number];
export type ActionType = (typeof ACTION_TYPES)[number];

const SUPPORTED_NOTIFICATION_TRIGGERS: readonly TriggerType[] = [
  'survey_completed',
  'task_due_soon',
  'new_contract',
];
const SUPPORTED_NOTIFICATION_ACTIONS: readonly ActionType[] = ['notify'];

type Params = Readonly<Record<string, string>>;

export interface NewRule {
  readonly name: string;
  readonly description?: string;
  readonly enabled: boolean;
  readonly trigger: { readonly type: TriggerType; readonly params: Params };
  /** `notify` reads `title` and `body`. */
  readonly action: { readonly type: ActionType; readonly params: Params };
}

export interface NotificationRule extends NewRule {
  readonly id: string;
  readonly createdAt: number;
  /** When its user last changed it; a run is no change. */
  readonly editedAt?: number;
  readonly triggerCount: number;
  readonly lastTriggered?: number;
}

export const isSupportedNotificationRule = ({ trigger, action }: NewRule): boolean =>
  SUPPORTED_NOTIFICATION_TRIGGERS.includes(trigger.type) &&
  SUPPORTED_NOTIFICATION_ACTIONS.includes(action.type);

/** The text that says why a rule won't run; undefined for one that does. */
export function caveatOf(rule: NewRule) {
  if (!isSupportedNotificationRule(rule)) return 'settings.notificationRules.unsupportedRule';
  return rule.trigger.type === 'new_contract' ? 'settings.ruleBuilder.noEventYet' : undefined;
}

interface RulesState {
  readonly rules: readonly NotificationRule[];
  /** The ids of deleted rules: another window may not know of it yet. */
  readonly deleted: readonly string[];
  addRule(rule: NewRule): void;
  updateRule(id: string, changes: Partial<NotificationRule>): void;
  deleteRule(id: string): void;
  toggleRule(id: string): void;
  recordTrigger(id: string): void;
}

/** What the windows share. */
type Kept = Pick<RulesState, 'rules' | 'deleted'>;

function joinedRule(here: NotificationRule, theirs: NotificationRule): NotificationRule {
  const edited = (here.editedAt ?? 0) > (theirs.editedAt ?? 0) ? here : theirs;
  const { triggerCount, lastTriggered } = here.triggerCount > theirs.triggerCount ? here : theirs;
  return { ...edited, triggerCount, ...(lastTriggered && { lastTriggered }) };
}

/** Another window may write in the same moment, before it knows of a change made here. */
function joined(here: Kept, theirs: Partial<Kept>): Kept {
  const deleted = [...new Set([...(theirs.deleted ?? []), ...here.deleted])];
  const rules = new Map(here.rules.map((rule) => [rule.id, rule]));
  for (const rule of theirs.rules ?? [])
    rules.set(rule.id, joinedRule(rules.get(rule.id) ?? rule, rule));
  for (const id of deleted) rules.delete(id);
  return { rules: [...rules.values()].toSorted((a, b) => a.createdAt - b.createdAt), deleted };
}

export const useNotificationRulesStore = create<RulesState>()(
  persist(
    (set, get) => {
      const change = (id: string, by: (rule: NotificationRule) => Partial<NotificationRule>) =>
        set({
          rules: get().rules.map((rule) => (rule.id === id ? { ...rule, ...by(rule) } : rule)),
        });
      const edit: typeof change = (id, by) =>
        change(id, (rule) => ({
          ...by(rule),
          // Later than the last edit also where the machine's clock has been set back.
          editedAt: Math.max(Date.now(), (rule.editedAt ?? 0) + 1),
        }));
      return {
        rules: [],
        deleted: [],
        addRule(rule) {
          const enabled = rule.enabled && isSupportedNotificationRule(rule);
          const record = { id: crypto.randomUUID(), createdAt: Date.now(), triggerCount: 0 };
          set({ rules: [...get().rules, { ...rule, ...record, enabled }] });
        },
        updateRule: (id, changes) => edit(id, () => changes),
        deleteRule: (id) =>
          set({
            rules: get().rules.filter((rule) => rule.id !== id),
            deleted: [...get().deleted, id],
          }),
        toggleRule: (id) =>
          edit(id, (rule) => ({ enabled: !rule.enabled && isSupportedNotificationRule(rule) })),
        recordTrigger: (id) =>
          change(id, (rule) => ({
            triggerCount: rule.triggerCount + 1,
            lastTriggered: Date.now(),
          })),
      };
    },
    {
      name: 'quorvandel-notification-rules',
      storage: createJSONStorage(() => accountStorage),
      merge: (stored, state) => ({ ...state, ...joined(state, asRecord(stored)) }),
    },
  ),
);

joinOtherWindows(useNotificationRulesStore);
onAccountReset(() => useNotificationRulesStore.setState({ rules: [], deleted: [] }));
