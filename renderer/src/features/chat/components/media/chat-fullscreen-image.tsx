/*
 * Shows a chat image in full size over the whole window, with a spinner until its cached address
 * is there and a text if it can't be loaded. It is rendered into the document's body, and closes
 * by the button, a click on the backdrop or the Escape key.
 */
import { useRef } from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { Spinner } from '@/components/ui/spinner';
import { useLayer } from '@/components/ui/use-layer';
import { useCachedMedia } from '@/hooks/use-cached-media';
import { useViewActive } from '@/lib/query/view-activity';

export function ChatFullscreenImage({ src, onClose }: { src: string; onClose: () => void }) {
  const { t } = useTranslation();
  const { cachedUrl, error, onError } = useCachedMedia(src, { category: 'chat' });
  // The portal lies outside its view's own elements, so it has to hide itself when that view isn't
  // active.
  const isShown = useViewActive();
  const layer = useRef<HTMLDivElement>(null);
  useLayer(layer, onClose);

  // Only a click that lands on the backdrop itself closes the dialog. One on the image or the
  // error text has another target and is ignored.
  return createPortal(
    // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard's way out is Escape
    <div
      ref={layer}
      role="dialog"
      aria-label={t('chat.media.fullSizeAlt')}
      hidden={!isShown}
      onClick={({ target, currentTarget }) => target === currentTarget && onClose()}
      className="no-drag fixed inset-0 z-modal grid place-items-center bg-[rgb(0_0_0/85%)]"
    >
      {cachedUrl && (
        <img
          src={cachedUrl}
          alt={t('chat.media.fullSizeAlt')}
          onError={onError}
          className="max-h-[90vh] max-w-[90vw]"
        />
      )}
      {!cachedUrl && !error && <Spinner size="lg" />}
      {error && (
        <p className="rounded-control bg-surface-2 px-3 py-2">{t('chat.media.imageUnavailable')}</p>
      )}
      <span className="absolute top-4 right-4">
        <GlyphButton icon="close" variant="secondary" label={t('common.close')} onClick={onClose} />
      </span>
    </div>,
    document.body,
  );
}
