/*
 * Shows a client's photos as pages of thumbnails that can be filtered by pose, opened large or
 * compared in pairs. State holds the user's wishes: filter, page, ticked ids and open dialog. What
 * appears is derived from these and the current photos on each render, so a changed list corrects
 * the page, the pair and the open photo without an effect. Both dialogs work on the filtered list,
 * not on the page.
 */
import type { ClientPhoto } from '@shared/bridge/members/client-media';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, Select } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { POSES, poseOf } from '../../lib/photos';
import { PhotoDetails } from './photo-details';
import { PhotoComparison, PhotoViewer, StepButtons } from './photo-dialogs';
import { PhotoImage } from './photo-image';

const PAGE_SIZE = 12;
const FILTERS = ['all', ...POSES] as const;

/**
 * The id may be undefined because stepping looks it up by index; an undefined id matches no photo,
 * and the dialog closes.
 */
type Open = { readonly what: 'comparison' } | { readonly what: 'photo'; readonly id?: string };

/** `photos` are newest first. State is kept by id, so a refreshed list leaves it in place. */
export function PhotoGallery({ photos, scope }: { photos: readonly ClientPhoto[]; scope: string }) {
  const { t } = useTranslation();
  const [pose, setPose] = useState('all');
  const [wantedPage, setPage] = useState(0);
  const [selectedIds, setSelectedIds] = useState<readonly string[]>([]);
  const [open, setOpen] = useState<Open | null>(null);

  const filtered = photos.filter((photo) => pose === 'all' || poseOf(photo) === pose);
  // At least 1, or an empty list would make the last page -1.
  const pageCount = Math.max(1, Math.ceil(filtered.length / PAGE_SIZE));
  // Clamped for when the list shrinks: with 14 photos on page index 1, a refresh to 12 leaves one
  // page, and index 0 is shown.
  const page = Math.min(wantedPage, pageCount - 1);
  // Filtering the list yields the photos in list order, whatever the order of ticking, and the
  // comparison relies on newest first. An id whose photo is gone no longer counts towards the
  // pair.
  const selected = filtered.filter(({ id }) => selectedIds.includes(id));
  const hasPair = selected.length === 2;
  const openIndex = open?.what === 'photo' ? filtered.findIndex(({ id }) => id === open.id) : -1;
  // Its photos may be gone from a refreshed list.
  if (open && !(open.what === 'comparison' ? hasPair : openIndex >= 0)) setOpen(null);

  const close = () => setOpen(null);
  // Sets no limit itself; the limit of two comes from the checkboxes, which are disabled for other
  // photos once there is a pair.
  const select = (id: string, isOn: boolean) =>
    setSelectedIds(isOn ? [...selectedIds, id] : selectedIds.filter((other) => other !== id));

  // A new filter also resets the page and the ticks, so no hidden photo stays chosen. Ticked boxes
  // remain enabled when the pair is complete, so that one can be released. The viewer reports an
  // index, which is turned back into an id at once.
  return (
    <div className="flex flex-col gap-3">
      <div className="flex items-center justify-between gap-3">
        <div className="w-48">
          <Select
            aria-label={t('clients.media.pose')}
            value={pose}
            options={FILTERS.map((value) => ({ value, label: t(`clients.media.poses.${value}`) }))}
            onChange={({ target }) => {
              setPose(target.value);
              setPage(0);
              setSelectedIds([]);
            }}
          />
        </div>
        <Button
          variant="secondary"
          disabled={!hasPair}
          onClick={() => setOpen({ what: 'comparison' })}
        >
          {t('clients.media.compare', { count: selected.length })}
        </Button>
      </div>

      {filtered.length === 0 && <EmptyState icon="image" title={t('clients.media.noneOfPose')} />}
      <ul className="grid grid-cols-[repeat(auto-fill,minmax(156px,1fr))] gap-x-3 gap-y-4">
        {filtered.slice(page * PAGE_SIZE, (page + 1) * PAGE_SIZE).map((photo) => (
          <li key={photo.id} className="flex flex-col gap-2">
            <button
              type="button"
              title={t('clients.media.openPhoto')}
              aria-label={t('clients.media.openPhoto')}
              className="rounded-control"
              onClick={() => setOpen({ what: 'photo', id: photo.id })}
            >
              <PhotoImage photo={photo} size="thumbnail" scope={scope} />
            </button>
            <div className="flex items-start gap-2">
              <Checkbox
                aria-label={t('clients.media.select')}
                checked={selected.includes(photo)}
                disabled={hasPair && !selected.includes(photo)}
                onChange={({ target }) => select(photo.id, target.checked)}
              />
              <PhotoDetails photo={photo} />
            </div>
          </li>
        ))}
      </ul>
      {pageCount > 1 && <StepButtons index={page} count={pageCount} onStep={setPage} />}

      {open?.what === 'comparison' && (
        <PhotoComparison photos={selected} scope={scope} onClose={close} />
      )}
      {open?.what === 'photo' && (
        <PhotoViewer
          photos={filtered}
          index={openIndex}
          scope={scope}
          onStep={(index) => setOpen({ what: 'photo', id: filtered[index]?.id })}
          onClose={close}
        />
      )}
    </div>
  );
}
