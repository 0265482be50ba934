/** What each kind of event reads like in the feed. Null: this row produces no notification. */
import { isChatLegacyMediaCaption } from '@shared/chat/media';
import type { ChatMessage } from '@shared/chat/records';
import { isText, textOrNull } from '@shared/core/guards';
import type { ServerRow } from '@shared/sdk/change-set';
import { doseOutcome } from '@shared/supplements/dose-slots';
import { i18n } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import type { NewNotification } from './notification-store';
import { mealLabel, overrideDateLabel, overrideTitle } from './wording';

/**
 * The second argument is the signed-in user's id, which lets a builder drop the user's own rows.
 * `#hearActivity` passes over a null result, so such a row neither chimes nor adds an entry.
 */
export type RowEntry = (row: ServerRow, userId: string) => NewNotification | null;

const MESSAGE_BODY_LENGTH = 100;

/**
 * Read from the store when the entry is built, so the title keeps the name known at that moment.
 * Callers put their own fallback behind `??`.
 */
const nameOf = (id: string | null | undefined) =>
  id ? useLookupStore.getState().getDisplayName(id) : undefined;

/**
 * Empty content and legacy media captions get the generic text. Spreading splits by code point, so
 * the cut at 100 can't halve an emoji's surrogate pair: 150 letters give the first 100.
 */
const bodyOf = ({ content }: ChatMessage) =>
  content && !isChatLegacyMediaCaption(content)
    ? [...content].slice(0, MESSAGE_BODY_LENGTH).join('')
    : i18n.t('notifications.newMessageBody');

/**
 * `||` lets an empty sender name fall through to the unknown person too. An absent id or creation
 * time leaves its key out altogether instead of writing an empty value.
 */
export const messageEntry = (message: ChatMessage): NewNotification => ({
  type: 'message',
  // Somebody new may write before their profile is here.
  title: nameOf(message.sender_id) ?? (message.sender_name || i18n.t('common.unknownPerson')),
  body: bodyOf(message),
  ...(message.id && { messageId: message.id }),
  ...(message.created_at && { timestamp: Date.parse(message.created_at) }),
  link: {
    tabType: 'chat-conversation',
    tabId: `chat-${message.conversation_id}`,
    params: { conversationId: message.conversation_id ?? '' },
  },
});

/**
 * An empty name falls back to the generic body as well. `params.taskId` is what `localDedupeKey`
 * compares with the server's `task_id`, so renaming it would list the event twice.
 */
export const taskEntry = (taskId: string, name: string | null | undefined): NewNotification => ({
  type: 'task',
  title: i18n.t('notifications.taskAssigned.title'),
  body: name || i18n.t('notifications.taskAssigned.body'),
  link: { tabType: 'task-detail', tabId: `task-${taskId}`, params: { taskId } },
});

/**
 * Response 1 of survey s opens the tab `survey-responses-s-1`. Without a readable response id the
 * tab is `survey-responses-s`, and the entry can't be matched with the server's row, because
 * `localDedupeKey` needs `responseId`.
 */
export function surveyEntry(row: ServerRow, surveyId: string, name?: string): NewNotification {
  const [responseId, userId] = [textOrNull(row.id), textOrNull(row.user_id)];
  return {
    type: 'survey',
    title: i18n.t('notifications.surveyCompleted.title', {
      client: nameOf(userId) ?? i18n.t('notifications.surveyCompleted.fallbackClient'),
      survey: name ?? i18n.t('notifications.surveyCompleted.fallbackSurvey'),
    }),
    link: {
      tabType: 'survey-responses',
      tabId: `survey-responses-${surveyId}${responseId ? `-${responseId}` : ''}`,
      params: { surveyId, ...(responseId && { responseId }), ...(userId && { userId }) },
    },
  };
}

type Wording = Pick<NewNotification, 'title' | 'body' | 'day'>;

/**
 * Wraps a wording function in the checks and the link that client rows share. The row needs a text
 * id and a client other than the user before `word` runs. A null wording passes through as null,
 * and `type` and `link` come after the spread so that a wording can't replace them.
 */
const clientActivity =
  (word: (row: ServerRow, client: string) => Wording | null): RowEntry =>
  (row, userId) => {
    const clientId = row.user_id;
    if (!isText(row.id) || !isText(clientId) || clientId === userId) return null;
    const wording = word(row, nameOf(clientId) ?? i18n.t('notifications.fallbackClient'));
    return (
      wording && {
        ...wording,
        type: 'client',
        link: { tabType: 'client-detail', tabId: `client-${clientId}`, params: { clientId } },
      }
    );
  };

/**
 * Doesn't check completion itself: `completedMeals` has already filtered the rows.
 */
export const mealEntry = clientActivity(({ meal_type }, client) => ({
  title: i18n.t('notifications.clientActivity.mealCompleted', {
    client,
    meal: mealLabel(textOrNull(meal_type)),
  }),
}));

/**
 * The stored status goes through `doseOutcome` first, so `completed` counts as taken just like
 * `taken`, while `SKIPPED` gives null.
 */
export const doseEntry = clientActivity(({ status }, client) =>
  doseOutcome(textOrNull(status)) === 'taken'
    ? { title: i18n.t('notifications.clientActivity.supplementLogged', { client }) }
    : null,
);

/** What staff change of a client's days, such as a vacation or a paused contract, isn't the client's doing. */
const isByStaff = ({ created_by, user_id }: ServerRow) =>
  isText(created_by) && created_by !== user_id;

/**
 * A mode such as 7 isn't text and gives null. A row without `created_by` counts as the client's
 * own. The raw date travels on as `day` beside its readable label.
 */
export const overrideEntry = clientActivity((row, client) => {
  const { feature, mode, override_date: date } = row;
  return isText(feature) && isText(mode) && isText(date) && !isByStaff(row)
    ? { title: overrideTitle(mode, client, feature), body: overrideDateLabel(date), day: date }
    : null;
});
