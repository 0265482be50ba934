/*
 * Loads one photo over IPC and shows a spinner, the picture or an error text in a frame of fixed
 * proportions or height. Loading and displaying can fail separately: the query reports the first,
 * a local flag the second.
 */
import type { ClientPhoto, ClientPhotoSize } from '@shared/bridge/members/client-media';
import { use, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Spinner } from '@/components/ui';
import { ClientZoneContext } from '@/hooks/use-client-day';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { cn } from '@/lib/cn';
import { formatDate } from '@/lib/format';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { poseOf } from '../../lib/photos';

interface PhotoImageProps {
  photo: ClientPhoto;
  size: ClientPhotoSize;
  scope: string;
}

/** Held in memory only, and only while it is on screen: body photos never reach the disk. */
export function PhotoImage({ photo, size, scope }: PhotoImageProps) {
  const { t } = useTranslation();
  const timeZone = use(ClientZoneContext);
  const [isBroken, setBroken] = useState(false);
  // The size is part of the key, so thumbnail and preview are cached apart. A gcTime of 0 drops
  // the data once no component uses it, and the infinite staleTime prevents automatic reloads
  // until then.
  const image = useIpcQuery(
    queryKeys.clientMedia.image(scope, photo.media_id, size),
    () => ipc.clientMedia.loadPhoto(photo.media_id, size),
    { gcTime: 0, staleTime: Number.POSITIVE_INFINITY, meta: { background: true } },
  );
  // The flag has to be cleared, or a good second result would stay hidden behind the error text.
  const retry = () => {
    setBroken(false);
    void image.refetch();
  };

  // A span, because the gallery puts the thumbnail inside a button, where neither a div nor a
  // second button may be nested; retry is offered for the preview alone. Checking isFetching shows
  // the spinner during a retry too.
  return (
    <span
      className={cn(
        'flex w-full flex-col items-center justify-center gap-2 overflow-hidden rounded-control bg-surface-2 text-center text-2xs text-foreground-muted',
        size === 'preview' ? 'h-[60vh]' : 'aspect-3/4',
      )}
    >
      {image.isPending || image.isFetching ? (
        <Spinner />
      ) : image.data && !isBroken ? (
        <img
          src={image.data}
          alt={t('clients.media.photoAlt', {
            date: formatDate(photo.captured_at, undefined, timeZone),
            pose: t(`clients.media.poses.${poseOf(photo)}`),
          })}
          onError={() => setBroken(true)}
          className="size-full object-contain"
        />
      ) : (
        <>
          {t('clients.media.imageError')}
          {size === 'preview' && (
            <Button variant="ghost" size="sm" onClick={retry}>
              {t('clients.media.retry')}
            </Button>
          )}
        </>
      )}
    </span>
  );
}
