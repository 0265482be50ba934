/*
 * Lists the active connections with their actions and offers to create new ones, for an outside
 * assistant or for the built-in chat. The work goes through action.run, so one running action
 * disables the other buttons that start one. A configuration is fetched on request or comes with a
 * new connection, and appears below the row whose id it carries. Revoking takes two steps: the
 * row's button only opens the dialog, and its confirmation makes the call.
 */
import { AI_AVAILABILITY, hasAiChat } from '@shared/ai/availability';
import type { AiConnection } from '@shared/ai/records';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SettingsRow } from '@/components/settings-group';
import { Button } from '@/components/ui/button';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { Segments } from '@/components/ui/segments';
import { Textarea } from '@/components/ui/textarea';
import { copyText } from '@/lib/copy-text';
import { showSuccessToast } from '@/lib/feedback';
import { formatDateTime } from '@/lib/format';
import { callAi } from '@/lib/ipc/ai';
import type { AiPageAction } from '../../hooks/use-ai-state';

/**
 * The values are what ai.connect receives. Being const, they also give the provider state its
 * type, so a new entry here widens both.
 */
const PROVIDERS = [
  { value: 'claude', label: 'Claude' },
  { value: 'chatgpt', label: 'ChatGPT' },
] as const;

interface ConnectionListProps {
  /** The active ones. */
  connections: readonly AiConnection[];
  /** Whether the local endpoint listens. */
  running: boolean;
  action: AiPageAction;
  onCreated: (connectionId: string) => void;
}

export function ConnectionList({ connections, running, action, onCreated }: ConnectionListProps) {
  const { t } = useTranslation();
  const [provider, setProvider] = useState<(typeof PROVIDERS)[number]['value']>('claude');
  // Holds one configuration at a time, so showing another replaces it. If its connection leaves
  // the list, no row matches the id and the text is no longer drawn.
  const [shown, setShown] = useState<{ id: string; text: string } | null>(null);
  // The connection waiting for confirmation; null keeps the dialog closed.
  const [revoking, setRevoking] = useState<AiConnection | null>(null);

  // Hides the row that sets up the built-in chat, but only where mcp is available too. Without mcp
  // that row stays, even if the integrated connection exists.
  const hasChat = connections.some((connection) => connection.provider === 'integrated');

  // The new connection may not be in the props yet. Its configuration is kept under its id and
  // appears once the list contains it.
  async function connect(): Promise<void> {
    const { connection, configuration } = await callAi((ai) => ai.connect(provider));
    setShown({ id: connection.id, text: configuration });
    onCreated(connection.id);
  }
  // Asks for the chat's own connection and reports its id like a new one. There is no
  // configuration to show for it.
  const setUpChat = async () => onCreated((await callAi((ai) => ai.chat.connection())).id);
  const show = async (id: string) =>
    setShown({ id, text: await callAi((ai) => ai.configuration(id)) });
  // An export that ends without a saved file isn't an error: it resolves with saved false and
  // simply shows no message.
  async function exportPackage(id: string): Promise<void> {
    const { saved } = await callAi((ai) => ai.exportExtension(id));
    if (saved) showSuccessToast(t('ai.exported'));
  }
  // Takes the work as a function, so that nothing starts before action.run calls it. The callbacks
  // must return a promise, which is why even opening the dialog is async.
  const button = (label: string, run: () => Promise<unknown>, variant: 'ghost' | 'secondary') => (
    <Button variant={variant} size="sm" disabled={action.isBusy} onClick={() => action.run(run)}>
      {label}
    </Button>
  );

  return (
    <>
      {connections.map((connection) => {
        const { id, name, lastUsedAt } = connection;
        // The integrated connection has nothing to configure or export here; it can only be
        // revoked.
        const isOutside = connection.provider !== 'integrated';
        // A null lastUsedAt passes through the && unchanged, so the ?? below falls back to the
        // text for a connection never used.
        const used = lastUsedAt && t('ai.lastUsed', { time: formatDateTime(lastUsedAt) });
        return (
          <section key={id} aria-label={name}>
            <SettingsRow label={name} description={used ?? t('ai.neverUsed')}>
              <div className="-mx-2 flex flex-wrap">
                {isOutside && button(t('ai.showConfiguration'), () => show(id), 'ghost')}
                {isOutside && button(t('ai.export'), () => exportPackage(id), 'ghost')}
                {button(t('ai.revoke'), async () => setRevoking(connection), 'ghost')}
              </div>
            </SettingsRow>
            {shown?.id === id && <Configuration text={shown.text} />}
          </section>
        );
      })}
      {AI_AVAILABILITY.mcp && (
        <SettingsRow label={t('ai.assistant')} description={t('ai.assistantHint')}>
          <div className="flex items-center gap-2">
            <Segments
              aria-label={t('ai.assistant')}
              options={PROVIDERS}
              value={provider}
              onChange={setProvider}
            />
            <Button
              variant="secondary"
              disabled={action.isBusy || !running}
              onClick={() => action.run(connect)}
            >
              {t('ai.connect')}
            </Button>
          </div>
        </SettingsRow>
      )}
      {hasAiChat() && !(AI_AVAILABILITY.mcp && hasChat) && (
        <SettingsRow label={t('ai.builtInChat')} description={t('ai.builtInChatHint')}>
          {button(t('aiChat.setupIntegrated'), setUpChat, 'secondary')}
        </SettingsRow>
      )}
      <ConfirmDialog
        open={revoking !== null}
        variant="danger"
        title={t('ai.revokeTitle', { name: revoking?.name })}
        message={t('ai.revokeMessage')}
        confirmLabel={t('ai.revoke')}
        onCancel={() => setRevoking(null)}
        onConfirm={() => {
          // The callback keeps the connection of this render, so clearing the state right after
          // doesn't take the id away from the call.
          if (revoking) void action.run(() => callAi((ai) => ai.revoke(revoking.id)));
          setRevoking(null);
        }}
      />
    </>
  );
}

/**
 * Shows the text read-only and copies exactly the same string.
 */
function Configuration({ text }: { text: string }) {
  const { t } = useTranslation();
  return (
    <div className="space-y-2 pt-2 pb-3">
      <Textarea
        readOnly
        label={t('ai.configuration')}
        rows={8}
        value={text}
        className="font-mono text-2xs"
      />
      <Button variant="secondary" size="sm" onClick={() => copyText(text)}>
        {t('common.copy')}
      </Button>
    </div>
  );
}
