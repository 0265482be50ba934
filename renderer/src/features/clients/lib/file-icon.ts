import { CHAT_MEDIA_ICON, chatMediaKindOf } from '@shared/chat/media';
import type { IconName } from '@/styles/icon-names';

/** What tells documents apart, the first that occurs in the type. */
const DOCUMENT_REFINEMENTS: readonly { parts: readonly string[]; icon: IconName }[] = [
  { parts: ['pdf'], icon: 'file-pdf' },
  { parts: ['spreadsheet', 'excel'], icon: 'file-xls' },
  { parts: ['document', 'word'], icon: 'file-doc' },
];

/** The glyph of an uploaded file. */
export function fileIcon(mimeType: string | null | undefined): IconName {
  const kind = chatMediaKindOf(mimeType);
  if (kind !== 'document') return CHAT_MEDIA_ICON[kind];
  const type = (mimeType ?? '').toLowerCase();
  const refined = DOCUMENT_REFINEMENTS.find(({ parts }) =>
    parts.some((part) => type.includes(part)),
  );
  return refined?.icon ?? CHAT_MEDIA_ICON.document;
}
