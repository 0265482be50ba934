import { useTranslation } from 'react-i18next';
import { Button, Dialog, Spinner } from '@/components/ui';
import { useCachedMedia } from '@/hooks/use-cached-media';
import { useVideoPresentation } from '@/hooks/use-video-poster';

/** Plays a set's form-check video. */
export function MediaOverlay({ mediaId, onClose }: { mediaId: string; onClose: () => void }) {
  const { t } = useTranslation();
  const { cachedUrl, isLoading, isPending, error, retry } = useCachedMedia(mediaId, {
    playback: true,
  });
  const { videoSrc, posterUrl } = useVideoPresentation(cachedUrl, mediaId);

  function stage() {
    if (cachedUrl)
      return (
        // biome-ignore lint/a11y/useMediaCaption: a client's own recording has no captions
        <video
          className="size-full object-contain"
          src={videoSrc}
          poster={posterUrl}
          controls
          autoPlay
          preload="metadata"
        />
      );
    if (isLoading || (!error && !isPending)) return <Spinner />;
    return (
      <>
        <p role={isPending ? 'status' : 'alert'}>
          {t(isPending ? 'common.videoProcessing' : 'workouts.session.mediaUnavailable')}
        </p>
        <Button variant="secondary" onClick={retry}>
          {t('common.retry')}
        </Button>
      </>
    );
  }
  return (
    <Dialog open size="large" title={t('workouts.session.video')} onClose={onClose}>
      <div className="flex h-[70vh] max-h-180 flex-col items-center justify-center gap-3 bg-black text-white">
        {stage()}
      </div>
    </Dialog>
  );
}
