import type { AuditRow } from '@shared/bridge/members/audit-trail';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, type BadgeVariant } from '@/components/ui/badge';
import { UIcon } from '@/components/ui/uicon';
import { enumLabel } from '@/lib/enum-label';
import { formatDateTime } from '@/lib/format';
import type { PersonLabel } from '@/lib/person-name';
import { auditRecordKey, tryFormat } from '../lib/audit-events';

const ACTION_COLORS = new Map<unknown, BadgeVariant>([
  ['INSERT', 'success'],
  ['UPDATE', 'info'],
  ['DELETE', 'danger'],
]);

/** One change; its old and new values unfold. */
export function AuditEvent({ row, author }: { row: AuditRow; author: PersonLabel }) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  return (
    <li className="border-hairline border-b">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="grid h-8 w-full grid-cols-[14px_96px_minmax(0,1fr)_minmax(0,1fr)_auto] items-center gap-3 text-left -outline-offset-2"
      >
        <UIcon
          name={isOpen ? 'chevron-down' : 'chevron-right'}
          size={14}
          className="text-foreground-subtle"
        />
        <span className="flex">
          <Badge variant={ACTION_COLORS.get(row.action) ?? 'default'}>
            {enumLabel(t, 'auditAction', row.action)}
          </Badge>
        </span>
        <span className="truncate font-medium">{enumLabel(t, 'auditTable', row.table_name)}</span>
        <span title={author.title} className="truncate text-foreground-muted">
          {author.label}
        </span>
        <span className="figures text-foreground-muted">{formatDateTime(row.changed_at)}</span>
      </button>
      {isOpen && (
        <div className="grid select-text grid-cols-2 gap-x-6 gap-y-2 pb-3 pl-6.5 text-2xs">
          <p className="col-span-2 break-all text-foreground-muted">
            {t('admin.audit.record', { key: auditRecordKey(row.primary_key) || '—' })}
          </p>
          {(['row_old', 'row_new'] as const).map((column) => (
            <div key={column} className="min-w-0">
              <h3 className="font-medium">{t(`admin.audit.${column}`)}</h3>
              <pre className="whitespace-pre-wrap break-all font-mono text-foreground-muted">
                {row[column] ? tryFormat(row[column], t('admin.audit.withheld')) : '—'}
              </pre>
            </div>
          ))}
        </div>
      )}
    </li>
  );
}
