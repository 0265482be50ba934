/*
 * Lists the marks set on a video and reports trouble with storing them. Both exported components
 * keep no state: they read the marks object from the annotations hook and call its methods. The
 * list covers seeking and removing, while the notices offer retry, import, dismissal, resending
 * and discarding where these apply.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button, UIcon } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import type { UseVideoAnnotations } from '../../hooks/use-video-annotations';
import { refusalOf } from '../../lib/annotation-storage';
import { formatTimecode } from '../../lib/video-marks';
import { MARK_LOOK, markText } from './mark-look';

interface MarksProps {
  marks: UseVideoAnnotations;
}

export function AnnotationList({ marks, onSeek }: MarksProps & { onSeek: (ms: number) => void }) {
  const { t } = useTranslation();
  // The available flag only chooses the text for an empty list. Marks that do exist are listed
  // whatever it says.
  if (marks.annotations.length === 0) {
    return (
      <p className="text-foreground-muted">
        {t(`clients.sessionDetail.review.${marks.available ? 'noMarks' : 'unavailable'}`)}
      </p>
    );
  }
  // The waiting badge and the delete button are decided separately, so a mark can show both.
  // Seeking passes on the exact milliseconds, not the formatted timecode. The text is cut to one
  // line, with the whole of it in the title.
  return (
    <ul className="max-h-[50vh] overflow-y-auto">
      {marks.annotations.map((mark) => (
        <li key={mark.id} className="flex h-8 items-center gap-2">
          <UIcon name={MARK_LOOK[mark.type].icon} size={14} className={MARK_LOOK[mark.type].ink} />
          <button
            type="button"
            onClick={() => onSeek(mark.timestampMs)}
            className="figures rounded-inner text-2xs text-foreground-muted hover:text-foreground hover:underline"
          >
            {formatTimecode(mark.timestampMs)}
          </button>
          <span title={markText(mark, t)} className="flex-1 truncate">
            {markText(mark, t)}
          </span>
          {marks.waitingIds.includes(mark.id) && (
            <Badge>{t('clients.sessionDetail.review.waiting')}</Badge>
          )}
          {mark.canDelete && (
            <RemoveButton
              icon="trash"
              label={t('common.delete')}
              onClick={() => marks.remove(mark.id)}
            />
          )}
        </li>
      ))}
    </ul>
  );
}

/**
 * Without children the button row is left out entirely. The min-w-0 and wrap-anywhere classes let
 * a long unbroken text wrap instead of pushing past the edge.
 */
const Notice = ({ text, children }: { text: string; children?: ReactNode }) => (
  <div role="status" className="flex gap-2 text-2xs">
    <UIcon name="alert-triangle" size={14} className="text-warning-ink" />
    <div className="min-w-0 space-y-1 wrap-anywhere">
      <p>{text}</p>
      {children && <div className="flex gap-2">{children}</div>}
    </div>
  </div>
);

/**
 * The props are spread last, but their type admits just a handler and a text, so the look stays
 * the same for every action.
 */
const Action = (props: { onClick: () => void; children: string }) => (
  <Button type="button" variant="secondary" size="sm" {...props} />
);

/** Everything that isn't safely on the server yet. */
export function AnnotationNotices({ marks }: MarksProps) {
  const { t } = useTranslation();
  // The notices don't exclude each other, and several can be on screen together. For a failed
  // exchange, pending decides whether the text speaks of sending or of syncing; the retry is the
  // same either way.
  return (
    <>
      {marks.saveFailed && <Notice text={t('clients.sessionDetail.review.saveFailed')} />}
      {marks.failed && (
        <Notice
          text={t(`clients.sessionDetail.review.${marks.pending ? 'sendFailed' : 'syncFailed'}`)}
        >
          <Action onClick={marks.retry}>{t('common.retry')}</Action>
        </Notice>
      )}
      {marks.legacyCount > 0 && (
        <Notice text={t('clients.sessionDetail.review.legacy', { count: marks.legacyCount })}>
          <Action onClick={marks.importLegacy}>
            {t('clients.sessionDetail.review.importLegacy')}
          </Action>
          <Action onClick={marks.dismissLegacy}>
            {t('clients.sessionDetail.review.dismissLegacy')}
          </Action>
        </Notice>
      )}
      {marks.rejected.map((entry) => {
        // The refusal is read from the whole entry, while the id for resending or discarding
        // belongs to the annotation inside it. Each rejected mark gets its own notice, so it can
        // be settled on its own.
        const { annotation } = entry;
        // Comes last in the notice, after the timecode and the mark's text, so the user can tell
        // which mark was refused before reading why.
        const why = t(`clients.sessionDetail.review.rejected.${refusalOf(entry)}`);
        return (
          <Notice
            key={annotation.id}
            text={[formatTimecode(annotation.timestampMs), markText(annotation, t), why].join(
              ' · ',
            )}
          >
            <Action onClick={() => marks.resend(annotation.id)}>
              {t('clients.sessionDetail.review.resend')}
            </Action>
            <Action onClick={() => marks.discard(annotation.id)}>
              {t('clients.sessionDetail.review.discard')}
            </Action>
          </Notice>
        );
      })}
    </>
  );
}
