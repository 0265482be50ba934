/*
 * Shows one public link with its address, its use so far, its state and its actions. The state is
 * computed from the link on each render, and nothing is stored here. Switching, deleting and the
 * QR code go up to the parent through callbacks, while copying and opening the address are done in
 * place.
 */
import type { SurveyPublicLink } from '@shared/surveys/intake';
import { isExhausted, publicLinkState } from '@shared/surveys/public-link-state';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { Badge, Switch } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { copyText } from '@/lib/copy-text';
import { formatDate } from '@/lib/format';
import { openExternal } from '@/lib/open-external';

/**
 * onDelete may return anything, so that the parent can pass back the promise of its deletion.
 */
interface LinkRowProps {
  link: SurveyPublicLink;
  onToggle: () => void;
  onQr: () => void;
  onDelete: () => unknown;
}

export function LinkRow({ link, onToggle, onQr, onDelete }: LinkRowProps) {
  const { t } = useTranslation();
  // An undefined count is taken as 0. A max of null means no limit and shows the plain count;
  // otherwise both numbers appear, as in "12 of 50".
  const { url, expires_at, max_submissions: max, submission_count: count = 0 } = link;
  // Uses || so that an empty label also falls back to the text for unnamed links.
  const label = link.label || t('surveys.publicLink.unnamed');
  // Names a single state, and 'live' gets no badge. The count badge asks isExhausted separately,
  // so it can turn to a warning even when the state names another reason. An expired link leaves
  // out its "Until" date, as the badge already says it.
  const state = publicLinkState(link);
  // The action bar styles its last child: it is pushed to the right and coloured as dangerous.
  // DeleteButton therefore has to stay last, and a new action belongs before it.
  return (
    <li className="flex flex-col gap-1.5 rounded-card border border-hairline p-3 pb-2">
      <div className="flex items-center justify-between gap-2">
        <span className="truncate font-medium" title={label}>
          {label}
        </span>
        <Switch
          aria-label={t('surveys.publicLink.active')}
          checked={link.is_active}
          onCheckedChange={onToggle}
        />
      </div>
      <p className="truncate font-mono text-2xs text-foreground-muted" title={url}>
        {url}
      </p>
      <div className="flex flex-wrap items-center gap-1">
        <Badge variant={isExhausted(link) ? 'warning' : 'default'}>
          {max === null
            ? t('surveys.publicLink.count', { count })
            : t('surveys.publicLink.countCapped', { done: count, max })}
        </Badge>
        {link.has_access_code && (
          <Badge variant="secondary">{t('surveys.publicLink.hasCode')}</Badge>
        )}
        {state !== 'live' && (
          <Badge variant={state === 'inactive' ? 'default' : 'warning'}>
            {t(`surveys.publicLink.state.${state}`)}
          </Badge>
        )}
        {expires_at && state !== 'expired' && (
          <span className="text-2xs text-foreground-subtle">
            {t('surveys.publicLink.expiresOn', { date: formatDate(expires_at) })}
          </span>
        )}
      </div>
      <div className="-mx-1 flex gap-1 [&>:last-child]:ml-auto [&>:last-child]:text-danger-ink">
        <GlyphButton icon="copy" label={t('common.copy')} onClick={() => copyText(url)} />
        <GlyphButton
          icon="external-link"
          label={t('surveys.anamnese.result.preview')}
          onClick={() => openExternal(url)}
        />
        <GlyphButton icon="qr-code" label={t('surveys.publicLink.qr')} onClick={onQr} />
        <DeleteButton
          title={t('surveys.publicLink.deleteTitle')}
          message={t('surveys.publicLink.deleteMessage')}
          onDelete={onDelete}
        />
      </div>
    </li>
  );
}
