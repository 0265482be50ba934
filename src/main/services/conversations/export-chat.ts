/*
 * Turns the mirrored messages of one conversation into plain text and saves it at a path the user
 * picks. The dialog comes first and the transcript is built only once a path is known, so
 * cancelling reads no messages. Messages whose status is failed are left out.
 */
import { CHAT_STATUS_FAILED } from '@shared/chat/catalog';
import { loneAttachmentKind } from '@shared/chat/media';
import type { ChatExportLabels } from '@shared/chat/records';
import { displayNameOf } from '@shared/people/display-name';
import { formatDateTime, todayLocalKey } from '@shared/text/format-date';
import { desktop } from '../../platform/current';
import type { DesktopWindow } from '../../platform/desktop';
import { saveFile } from '../files/save-file';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import type { Account } from './account';
import { oldestFirst } from './message-order';

async function transcriptOf(
  conversation_id: string,
  { unknownSender, attachments }: ChatExportLabels,
): Promise<string> {
  const messages = await mirrorReader.collect('chat_messages', {
    where: { conversation_id, status: { not: CHAT_STATUS_FAILED } },
  });
  // A message without a sender adds nothing to the set. Its later lookup with '' then finds no
  // profile and falls back to the unknown-sender label.
  const senders = mirrorReader.byIds(
    'profiles',
    new Set(messages.flatMap(({ sender_id }) => sender_id ?? [])),
  );
  return messages
    .sort(oldestFirst)
    .map(({ created_at, sender_id, content, media_type }) => {
      const sender = displayNameOf(senders.get(sender_id ?? '')) ?? unknownSender;
      // When a kind comes back, its label replaces the content, so an attachment on its own still
      // leaves readable text.
      const kind = loneAttachmentKind(content, media_type);
      const text = kind ? attachments[kind] : (content ?? '');
      return `[${formatDateTime(created_at, '')}] ${sender}: ${text}`;
    })
    .join('\n');
}

/** Writes the conversation to a text file of the user's choice; false when they cancel. */
export async function exportChat(
  account: Account,
  conversationId: string,
  labels: ChatExportLabels,
  parent: DesktopWindow,
): Promise<boolean> {
  const path = await desktop().dialogs.save({
    parent,
    title: labels.dialogTitle,
    proposed: `chat-export-${todayLocalKey()}.txt`,
    filters: [{ name: labels.fileTypeName, extensions: ['txt'] }],
  });
  if (!path) return false;
  // The dialog can stay open for long, so the account is checked again before its messages are
  // read.
  account.assertSame();
  await saveFile(path, await transcriptOf(conversationId, labels));
  return true;
}
