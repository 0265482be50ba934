/*
 * Opens a large dialog for one video and shows the player, a spinner or a message with a retry
 * button, depending on how far the cached media has come.
 */
import { useTranslation } from 'react-i18next';
import { CachedVideo } from '@/components/media/cached-video';
import { Button, Dialog, Spinner } from '@/components/ui';
import { useCachedMedia } from '@/hooks/use-cached-media';

/** Plays a set's form-check video. */
export function MediaOverlay({ mediaId, onClose }: { mediaId: string; onClose: () => void }) {
  const { t } = useTranslation();
  const { cachedUrl, isLoading, isPending, error, retry } = useCachedMedia(mediaId, {
    playback: true,
  });

  // The order of the checks matters. A cached URL wins over any other state, and a spinner also
  // covers the moment with neither URL, error nor pending state. What remains is either pending,
  // announced as a status, or failed, announced as an alert.
  function stage() {
    if (cachedUrl)
      return (
        <CachedVideo
          src={mediaId}
          className="size-full object-contain"
          autoPlay
          reserveAspect={false}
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
      <div className="flex h-[70vh] max-h-180 flex-col items-center justify-center gap-3 bg-[#000] text-[#fff]">
        {stage()}
      </div>
    </Dialog>
  );
}
