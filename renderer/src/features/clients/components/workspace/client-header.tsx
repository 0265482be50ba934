/*
 * Lays out the sticky top of a client's workspace: avatar, name and badges, the contract selector,
 * the actions and the strip of section tabs. It holds no section of its own: the parent passes the
 * current one in, and a click on a tab goes back through onSelectSection. The message and task
 * actions come from the embeds registry, and the badges, contract selector and task action get by
 * with the client's id alone. The ref from useStickyOffset sits on the header element itself.
 */
import { displayNameOf } from '@shared/people/display-name';
import type { Person } from '@shared/people/person';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Avatar, Button, UIcon } from '@/components/ui';
import { TabStrip } from '@/components/ui/tabs';
import { WORKSPACE_EMBEDS } from '@/features/registry';
import { CLIENT_WORKSPACE_SECTIONS } from '@/lib/client-workspace-sections';
import type { ClientWorkspaceSection } from '@/stores/client-detail-ui-store';
import { useStickyOffset } from '../../hooks/use-sticky-offset';
import { ClientContractSelector } from './client-contract-selector';
import { ClientHeaderBadges } from './client-header-badges';
import { ClientWorkspaceSizeButton } from './client-workspace-size-button';

interface ClientHeaderProps {
  client: Person;
  section: ClientWorkspaceSection;
  /**
   * Since the header is memoized, this and onOpenNotes should keep their identity between renders;
   * a new function each time would make it render again.
   */
  onSelectSection: (section: ClientWorkspaceSection) => void;
  /** Absent for those who may not read them. */
  onOpenNotes: (() => void) | undefined;
}

/** Who the client is, the contract they train under, and the way between the sections. */
export const ClientHeader = memo(function ClientHeader({
  client,
  section,
  onSelectSection,
  onOpenNotes,
}: ClientHeaderProps) {
  const { t } = useTranslation();
  // The fallback applies when there is no display name. The same text then serves the avatar, the
  // heading with its tooltip, and the message action.
  const name = displayNameOf(client) ?? t('common.unknownPerson');
  // Renamed with capitals because JSX takes a lowercase tag for a plain DOM element. Either embed
  // may be absent, hence the checks before they are rendered.
  const { messageAction: MessageAction, taskAction: TaskAction } = WORKSPACE_EMBEDS;
  return (
    <header ref={useStickyOffset()} className="@container sticky top-0 z-sticky bg-surface-1">
      <div className="flex flex-wrap items-center gap-x-3 gap-y-2 px-6 pt-3 pb-2">
        <Avatar src={client.avatar_url} name={name} size="lg" />
        <div className="min-w-0 flex-1 basis-60">
          <div className="flex h-7 items-center gap-2">
            <h1 title={name} className="mr-1 truncate font-semibold text-base">
              {name}
            </h1>
            <ClientHeaderBadges clientId={client.id} />
          </div>
          <div className="flex h-5 items-center gap-2 text-2xs text-foreground-muted">
            <ClientContractSelector clientId={client.id} />
          </div>
        </div>
        {/* While the code of an action loads, its place must not make the header taller. */}
        <div className="-mr-2 flex items-center gap-2 *:data-loading:py-0">
          {MessageAction && <MessageAction clientId={client.id} clientName={name} />}
          {TaskAction && <TaskAction clientId={client.id} />}
          <ClientWorkspaceSizeButton />
        </div>
      </div>
      <div className="relative">
        <TabStrip
          aria-label={t('clients.workspace.sectionsLabel')}
          tabs={CLIENT_WORKSPACE_SECTIONS.map(({ id, icon }) => ({
            id,
            icon,
            label: t(`clients.workspace.sections.${id}`),
          }))}
          value={section}
          onChange={onSelectSection}
          className="px-6"
        />
        {onOpenNotes && (
          <Button
            variant="ghost"
            size="sm"
            onClick={onOpenNotes}
            className="absolute -top-1 right-4"
          >
            <UIcon name="note" />
            {t('clients.panels.notes')}
          </Button>
        )}
      </div>
    </header>
  );
});
