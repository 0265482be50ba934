import { type ComponentType, memo, useEffect, useState } from 'react';
import { whenCalm } from '@/lib/when-calm';
import { LoadingState } from './ui/loading-state';

const loaders = new Map<unknown, () => Promise<void>>();

/**
 * Loads the modules of all lazy components while the page has nothing else to do, so that the
 * first click on a screen needn't wait for its code.
 */
export async function preloadLazyComponents(): Promise<void> {
  // A module that loads may declare more of them, which this loop still reaches.
  for (const component of loaders.keys()) {
    await whenCalm();
    await preloadLazyComponent(component);
  }
}

/** Never fails: the component tries again when it is rendered, and shows the failure there. */
export const preloadLazyComponent = async (component: unknown): Promise<void> =>
  loaders
    .get(component)?.()
    .catch(() => undefined);

/**
 * A component whose module loads when it is first rendered, unless it was preloaded.
 *
 * React's own `lazy` holds a fallback on screen for 300 ms, far longer than a chunk takes to come
 * from the disk, and it remembers a failed load for good. Here a retry loads again.
 *
 * It is memoized: whole screens and panels hang below, whose parents render for reasons of their own.
 */
export function lazy<Name extends string, Props extends object>(
  load: () => Promise<Record<NoInfer<Name>, ComponentType<Props>>>,
  name: Name,
): ComponentType<Props> {
  let cached: ComponentType<Props> | undefined;
  const loadOnce = async () => {
    cached ??= (await load())[name];
  };

  // biome-ignore lint/correctness/noComponentHookFactories: called once per screen, at module level
  const Lazy = memo(function Lazy(props: Props) {
    const [Loaded, setLoaded] = useState(() => cached);
    useEffect(() => {
      if (Loaded) return;
      loadOnce().then(
        () => setLoaded(() => cached),
        // Thrown inside an update, it reaches the nearest error boundary.
        (error: unknown) =>
          setLoaded(() => {
            throw error;
          }),
      );
    }, [Loaded]);

    if (Loaded) return <Loaded {...props} />;
    return <LoadingState />;
  });
  loaders.set(Lazy, loadOnce);
  return Lazy;
}
