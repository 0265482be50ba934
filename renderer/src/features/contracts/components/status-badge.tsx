/*
 * Shows a contract's status as a chip with a translated label; a missing status is shown as
 * 'unknown'.
 */
import { useTranslation } from 'react-i18next';
import { StatusChip } from '@/features/admin/components/admin-kit';
import { enumLabel } from '@/lib/enum-label';

export function StatusBadge({ status }: { status: string | null | undefined }) {
  const { t } = useTranslation();
  const word = status || 'unknown';
  return <StatusChip status={word} label={enumLabel(t, 'contractStatus', word)} />;
}
