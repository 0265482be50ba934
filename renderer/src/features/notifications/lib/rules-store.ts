/*
 * Stores the user's notification rules for the account and decides which of them may be on.
 * Changes to an existing rule replace it in a new array, which `persist` then writes to the
 * account storage, from where other windows' writes are followed too. A trigger or action can be
 * offered and stored without being supported, and adding or toggling such a rule leaves it off.
 * The store itself runs no rule: its part in a run is to record it.
 */
import { create } from 'zustand';
import { createJSONStorage, persist } from 'zustand/middleware';
import { onAccountReset } from '@/stores/account-reset';
import { accountStorage } from '@/stores/account-storage';
import { followOtherWindows } from '@/stores/follow-other-windows';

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

/**
 * A subset of the trigger types. A rule needs both its trigger here and its action in the next
 * list before adding or toggling can turn it on.
 */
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
  readonly triggerCount: number;
  readonly lastTriggered?: number;
}

/**
 * Takes a `NewRule`, so that it can judge a rule before it has an id as well as a stored one.
 */
export const isSupportedNotificationRule = ({ trigger, action }: NewRule): boolean =>
  SUPPORTED_NOTIFICATION_TRIGGERS.includes(trigger.type) &&
  SUPPORTED_NOTIFICATION_ACTIONS.includes(action.type);

/** The text that says why a rule won't run; undefined for one that does. */
export function caveatOf(rule: NewRule) {
  // The support check comes first: `new_contract` with `create_task` yields the text for
  // unsupported rules, and `new_contract` with `notify` the one about the missing event.
  if (!isSupportedNotificationRule(rule)) return 'settings.notificationRules.unsupportedRule';
  return rule.trigger.type === 'new_contract' ? 'settings.ruleBuilder.noEventYet' : undefined;
}

interface RulesState {
  readonly rules: readonly NotificationRule[];
  addRule(rule: NewRule): void;
  updateRule(id: string, changes: Partial<NotificationRule>): void;
  deleteRule(id: string): void;
  toggleRule(id: string): void;
  recordTrigger(id: string): void;
}

export const useNotificationRulesStore = create<RulesState>()(
  persist(
    (set, get) => {
      // Merges what `by` returns into the rule with this id and leaves the others as they are; an
      // unknown id changes no rule. `by` receives the rule as it is at the time of the call, so a
      // toggle or a count builds on the latest state and not on what a component last rendered.
      const change = (id: string, by: (rule: NotificationRule) => Partial<NotificationRule>) =>
        set({
          rules: get().rules.map((rule) => (rule.id === id ? { ...rule, ...by(rule) } : rule)),
        });
      return {
        rules: [],
        addRule(rule) {
          const enabled = rule.enabled && isSupportedNotificationRule(rule);
          const record = { id: crypto.randomUUID(), createdAt: Date.now(), triggerCount: 0 };
          // The order of the spreads matters: `record` and `enabled` come last, so they win over
          // fields of the same name in the rule passed in.
          set({ rules: [...get().rules, { ...rule, ...record, enabled }] });
        },
        updateRule: (id, changes) => change(id, () => changes),
        deleteRule: (id) => set({ rules: get().rules.filter((rule) => rule.id !== id) }),
        // An unsupported rule that is off stays off, while one that is on can still be switched
        // off.
        toggleRule: (id) =>
          change(id, (rule) => ({ enabled: !rule.enabled && isSupportedNotificationRule(rule) })),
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
    },
  ),
);

followOtherWindows(useNotificationRulesStore);
// `setState` merges here, so the rules are emptied and the store's methods stay.
onAccountReset(() => useNotificationRulesStore.setState({ rules: [] }));
