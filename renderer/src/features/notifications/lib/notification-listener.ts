/*
 * Subscribes to chat events and to the change sets of several tables, and turns them into stored
 * notifications, chimes, tab marks and rule runs. Row changes pass through the news filters first,
 * then a builder words them, and `notify` stores the result. Edited, read or deleted messages take
 * another path: they schedule one delayed alignment of the stored message entries. Handlers that
 * wait for a read check afterwards whether the listener still runs, because stopping doesn't
 * cancel them.
 */
import type { ChatMessage } from '@shared/chat/records';
import { isRecord, isText } from '@shared/core/guards';
import { parseNotificationMetadata } from '@shared/notifications/notification-route';
import type { ServerRow, SyncChangeSet } from '@shared/sdk/change-set';
import { isConversationWatched } from '@/lib/chat/watched-conversation';
import { dlog } from '@/lib/data-logger';
import { ipc } from '@/lib/ipc';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { isChatTab } from '@/lib/tabs/tab-types';
import { useChatStore } from '@/stores/chat-store';
import { useLayoutStore } from '@/stores/layout-store';
import { type NotificationCategory, useSettingsStore } from '@/stores/settings-store';
import { readAssignedTask } from './assigned-task';
import { evaluateRules } from './evaluate-rules';
import { alignMessageEntries } from './message-entries';
import { completedMeals, newRows } from './news';
import {
  doseEntry,
  mealEntry,
  messageEntry,
  overrideEntry,
  type RowEntry,
  surveyEntry,
  taskEntry,
} from './notification-entries';
import { playNotificationSound } from './notification-sound';
import { type NewNotification, useNotificationStore } from './notification-store';

/**
 * Changes here make no entries of their own; they just schedule the alignment, which brings edits,
 * read marks and deletions into existing entries.
 */
const CHAT_TABLES = [
  'chat_messages',
  'chat_conversations',
  'chat_conversation_participants',
] as const;
const ALIGN_DELAY_MS = 100;

/**
 * Reads the settings at each event, so a switch takes effect without a restart. The main switch
 * overrules the categories.
 */
function isWanted(category: NotificationCategory): boolean {
  const { notificationsEnabled, notificationCategories } = useSettingsStore.getState();
  return notificationsEnabled && notificationCategories[category];
}

/**
 * Takes the most telling stamp that is text: submitted, completed, updated, then created. A dose
 * completed nine hours ago and updated one hour ago is dated nine hours back. A row with none
 * leaves the time to the store.
 */
function notify(entry: NewNotification, row: ServerRow): void {
  // What a client did overnight arrives in the morning.
  const at = [row.submitted_at, row.completed_at, row.updated_at, row.created_at].find(isText);
  useNotificationStore
    .getState()
    .addNotification({ ...entry, ...(at && { timestamp: Date.parse(at) }) });
  playNotificationSound();
}

/**
 * Turns one account's chat events and change sets into entries. It listens while a category is off
 * too, so that what happened meanwhile isn't news once it is switched on again.
 */
export class NotificationListener {
  readonly #surveyNames = new Map<string, string>();
  /**
   * Releasing the subscriptions doesn't end a handler that is waiting, so code after an `await`
   * has to look at this before it touches a store.
   */
  #isListening = false;
  #alignment: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly userId: string,
    private readonly companyId: string | undefined,
    private readonly onIntake: () => void,
  ) {}

  /** Returns the function that stops it. */
  start(): () => void {
    const { onNewMessage, onMessageUpdated, onMessageDeleted, onSyncChanges } = ipc.chat;
    const onNewRows = (table: string, hear: (rows: readonly ServerRow[]) => void) =>
      onSyncChanges(table, (changes) => hear(newRows(changes)));
    this.#isListening = true;
    const releases = [
      onNewMessage((message) => void this.#hearMessage(message)),
      onNewRows('task_assignments', (rows) => void this.#hearAssignments(rows)),
      onNewRows('survey_responses', (rows) => this.#hearResponses(rows)),
      onNewRows('supplement_completions', (rows) => this.#hearActivity(rows, doseEntry)),
      onNewRows('day_overrides', (rows) => this.#hearActivity(rows, overrideEntry)),
      onSyncChanges('meal_schedules', (changes) =>
        this.#hearActivity(completedMeals(changes), mealEntry),
      ),
      onSyncChanges('notifications', (changes) => this.#hearInbox(changes)),
      onMessageUpdated(() => this.#alignSoon()),
      onMessageDeleted(() => this.#alignSoon()),
      ...CHAT_TABLES.map((table) => onSyncChanges(table, () => this.#alignSoon())),
    ];
    // Aligns once without waiting for an event, so entries already stored are brought up to date.
    this.#alignSoon();
    return () => {
      // Cleared along with the timer, because an alignment that has already begun can be halted
      // only through this flag.
      this.#isListening = false;
      clearTimeout(this.#alignment);
      for (const release of releases) release();
    };
  }

  /** What the user is looking at, in whatever window, is listed but neither heard nor marked. */
  async #hearMessage(message: ChatMessage): Promise<void> {
    if (message.sender_id === this.userId) return;
    // Decided before the wait, so the chime follows the same answer as the entry even if the
    // setting changes meanwhile.
    const isListed = isWanted('messages');
    // Added before the watched check, since a watched message is listed too.
    if (isListed) useNotificationStore.getState().addNotification(messageEntry(message));
    const isWatched = await isConversationWatched(message.conversation_id ?? '');
    if (isWatched || !this.#isListening) return;
    if (isListed) playNotificationSound();
    const tab = activeTabOf(useLayoutStore.getState());
    // Deliberately not tied to `isListed`: the chat tabs are marked even when message
    // notifications are off.
    if (!isChatTab(tab)) useChatStore.getState().setNewMessageIndicator(true);
  }

  /** Once for a burst. */
  #alignSoon(): void {
    // Restarts the delay, so events less than 100 ms apart lead to one alignment after the last of
    // them.
    clearTimeout(this.#alignment);
    this.#alignment = setTimeout(() => {
      alignMessageEntries(this.userId, () => this.#isListening).catch((error) =>
        dlog.warn('[NotificationListener]', 'the messages could not be read', error),
      );
    }, ALIGN_DELAY_MS);
  }

  async #hearAssignments(rows: readonly ServerRow[]): Promise<void> {
    if (!isWanted('tasks')) return;
    for (const row of rows) {
      const { task_id: taskId, assignee_id, created_at } = row;
      if (!isText(taskId) || assignee_id !== this.userId) continue;
      // Awaited one by one, which keeps the entries in the order of the rows. The assignment's own
      // creation time goes along, so that a later handover of a generated task can be told from
      // its generation.
      const { name, isQuiet } = await readAssignedTask(taskId, created_at);
      // Returns instead of skipping: once stopped, the remaining rows are of no use.
      if (!this.#isListening) return;
      if (isQuiet) continue;
      notify(taskEntry(taskId, name), row);
      evaluateRules('task_due_soon');
    }
  }

  #hearResponses(rows: readonly ServerRow[]): void {
    if (!isWanted('surveys')) return;
    for (const row of rows) {
      const surveyId = row.survey_id;
      // Leaves out responses that are merely begun and the user's own.
      if (!isText(surveyId) || !isText(row.submitted_at) || row.user_id === this.userId) continue;
      // Not awaited, so a slow name holds up neither the other rows nor the rules, which run at
      // once.
      void this.#surveyName(surveyId).then((name) => {
        if (this.#isListening) notify(surveyEntry(row, surveyId, name), row);
      });
      evaluateRules('survey_completed');
    }
  }

  /**
   * The builder decides what is worth an entry; null skips the row without a sound.
   */
  #hearActivity(rows: readonly ServerRow[], entryOf: RowEntry): void {
    if (!isWanted('client_activity')) return;
    for (const row of rows) {
      const entry = entryOf(row, this.userId);
      if (entry) notify(entry, row);
    }
  }

  /**
   * Works on the plain inserts and ignores the notification settings, since it refreshes screens
   * and adds no entry. A row that names no company counts as ours. Several matches in one change
   * set make one call.
   */
  #hearInbox({ inserts }: SyncChangeSet): void {
    const hasIntake = inserts.filter(isRecord).some(({ recipient_id, metadata }) => {
      const { pushType, data } = parseNotificationMetadata(metadata);
      const isOurs = !data.company_id || data.company_id === this.companyId;
      return recipient_id === this.userId && pushType === 'intake_received' && isOurs;
    });
    if (hasIntake) this.onIntake();
  }

  /** Only a found name is kept: a later pull may still bring the survey. */
  async #surveyName(id: string): Promise<string | undefined> {
    if (!this.#surveyNames.has(id)) {
      // A failed read becomes null, and the entry then uses the generic survey name instead of
      // being lost.
      const response = await ipc
        .entity('surveys')
        .get(id)
        .catch(() => null);
      if (response?.success && response.data?.name) this.#surveyNames.set(id, response.data.name);
    }
    return this.#surveyNames.get(id);
  }
}
