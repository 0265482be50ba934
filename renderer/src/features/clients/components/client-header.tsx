/*
 * Shows a client's avatar, name and latest contract at the top of the workspace, where it sticks
 * while the notes scroll. The profile comes from the parent, but the contract is read here, so the
 * name appears without waiting for it. Users who may edit profiles also get a button that opens
 * the name dialog.
 */
import type { TableRow } from '@shared/sdk/table-row';
import type { TFunction } from 'i18next';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Avatar } from '@/components/ui/avatar';
import { Badge, type BadgeVariant } from '@/components/ui/badge';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { useTablePermission } from '@/hooks/use-table-permission';
import { enumLabel } from '@/lib/enum-label';
import { formatDate } from '@/lib/format';
import { displayNameOf, type Profile } from '@/stores/lookup-store';
import { ClientNameDialog } from './client-name-dialog';

/**
 * Colours for the known statuses. The undefined in the type makes callers provide a fallback: any
 * other status gets the 'default' badge.
 */
const STATUS_TONES: Readonly<Record<string, BadgeVariant | undefined>> = {
  active: 'success',
  pending: 'warning',
  terminated: 'danger',
};

/**
 * Leaves out whatever is missing, so a contract with only a start date gives just the "since"
 * part, with no stray dot.
 */
const contractLine = (t: TFunction, { title, start_date }: TableRow<'client_contracts'>): string =>
  [
    title && t('clients.contract', { title }),
    start_date && t('clients.since', { date: formatDate(start_date) }),
  ]
    .filter(Boolean)
    .join(' · ');

/** Who the client is, and the contract they train under. */
export function ClientHeader({ client }: { client: Profile }) {
  const { t } = useTranslation();
  const { canEdit } = useTablePermission('profiles');
  // The dialog is mounted only while this is true, so it starts afresh each time it opens.
  const [isNaming, setNaming] = useState(false);
  // Sorted by start date with the latest first and limited to 1, so the single item is the
  // contract that started last.
  const { data: contracts } = useEntityPageAdvanced('clientContracts', {
    filters: [{ field: 'client_id', type: 'text', op: 'eq', value: client.id }],
    orderBy: 'start_date',
    orderDir: 'DESC',
    limit: 1,
  });
  const contract = contracts?.items[0];
  const name = displayNameOf(client) ?? t('common.unknownPerson');
  // Three cases: a contract gives its line, a finished read without one gives the "no contract"
  // text, and no data yet gives undefined. The paragraph has a fixed height, so the header doesn't
  // jump when the line arrives.
  const line = contract ? contractLine(t, contract) : contracts && t('clients.noContract');

  return (
    <header className="sticky top-0 z-sticky flex items-center gap-3 border-hairline border-b bg-surface-1 px-6 py-4">
      <Avatar src={client.avatar_url} name={name} size="lg" />
      <div className="min-w-0">
        <div className="flex h-6 items-center gap-2">
          <h1 title={name} className="truncate font-semibold text-base">
            {name}
          </h1>
          {contract?.status && (
            <Badge variant={STATUS_TONES[contract.status] ?? 'default'}>
              {enumLabel(t, 'contractStatus', contract.status)}
            </Badge>
          )}
          {canEdit && (
            <GlyphButton
              icon="pencil"
              label={t('clients.editName')}
              onClick={() => setNaming(true)}
            />
          )}
        </div>
        <p title={line} className="h-4 truncate text-2xs text-foreground-muted">
          {line}
        </p>
      </div>
      {isNaming && <ClientNameDialog client={client} onClose={() => setNaming(false)} />}
    </header>
  );
}
