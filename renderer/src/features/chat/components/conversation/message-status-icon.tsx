/*
 * Turns a message's delivery status into a small labelled icon, or into nothing when the status
 * has no glyph.
 */
import { chatStatusGlyph } from '@shared/chat/catalog';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui/uicon';
import type { MessageStatus } from '@/lib/chat/view-models';
import { cn } from '@/lib/cn';

/**
 * The keys must match the glyph names that the shared catalog returns, since the glyph indexes
 * this table directly.
 */
const LOOKS = {
  clock: { name: 'clock', className: 'opacity-50' },
  check: { name: 'checkmark', className: '' },
  'double-check': { name: 'double-check', className: '' },
  error: { name: 'alert-circle', className: 'text-danger-ink' },
} as const;

export function MessageStatusIcon({ status }: { status: MessageStatus | null }) {
  const { t } = useTranslation();
  const mark = chatStatusGlyph(status);
  // Also narrows the status to a real value for the translation key below.
  if (!status || !mark) return null;
  const { name, className } = LOOKS[mark.glyph];
  const label = t(`chat.status.${status}`);
  return (
    <UIcon
      name={name}
      size={14}
      label={label}
      title={label}
      className={cn(className, mark.accent && 'text-accent-ink')}
    />
  );
}
