import { useEffect, useRef, useState } from 'react';
import type { CatalogPageResult } from '../../hooks/use-exercise-catalog';
import { ExerciseCard } from './exercise-card';

const SLICE = 18;

interface ExerciseCardsProps {
  page: Pick<CatalogPageResult, 'exercises' | 'media' | 'equipmentImages'>;
  /** Another one starts at the top again; a refresh of the rows doesn't. */
  scope: string;
  selectedId: string | undefined;
  onSelect: (exerciseId: string) => void;
}

/** Every card reads its picture, so they are mounted a slice at a time as the end comes near. */
export function ExerciseCards({ page, scope, selectedId, onSelect }: ExerciseCardsProps) {
  const listRef = useRef<HTMLDivElement>(null);
  const markerRef = useRef<HTMLDivElement>(null);
  const [grown, setGrown] = useState({ scope, count: SLICE });
  const count = grown.scope === scope ? grown.count : SLICE;
  const hasMore = count < page.exercises.length;

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for each new scope
  useEffect(() => {
    if (listRef.current) listRef.current.scrollTop = 0;
  }, [scope]);

  useEffect(() => {
    if (!hasMore || !markerRef.current) return;
    const observer = new IntersectionObserver(
      (entries) =>
        entries.some((entry) => entry.isIntersecting) && setGrown({ scope, count: count + SLICE }),
      { root: listRef.current, rootMargin: '40px' },
    );
    observer.observe(markerRef.current);
    return () => observer.disconnect();
  }, [scope, count, hasMore]);

  return (
    <div ref={listRef} className="gutter min-h-0 flex-1 overflow-y-auto pr-4 pb-3 pl-6">
      <div className="grid grid-cols-[repeat(auto-fill,minmax(min(316px,100%),1fr))] gap-3">
        {page.exercises.slice(0, count).map((exercise) => (
          <ExerciseCard
            key={exercise.id}
            exercise={exercise}
            isSelected={exercise.id === selectedId}
            onClick={onSelect}
            entityMediaUrl={page.media[exercise.id]}
            equipmentImageUrl={page.equipmentImages[exercise.id]}
          />
        ))}
        {/* In the next free cell, so that a row in view is never left half empty. */}
        {hasMore && <div ref={markerRef} className="h-px" />}
      </div>
    </div>
  );
}
