import { type ComponentType, useEffect, useState } from 'react';
import { LoadingState } from './ui/loading-state';

/**
 * A component whose module loads when it is first rendered.
 *
 * React's own `lazy` holds a fallback on screen for 300 ms, far longer than a chunk takes to come
 * from the disk, and it remembers a failed load for good. Here a retry loads again.
 */
export function lazy<Name extends string, Props extends object>(
  load: () => Promise<Record<NoInfer<Name>, ComponentType<Props>>>,
  name: Name,
): ComponentType<Props> {
  let cached: ComponentType<Props> | undefined;

  // biome-ignore lint/correctness/noComponentHookFactories: called once per screen, at module level
  return function Lazy(props: Props) {
    const [Loaded, setLoaded] = useState(() => cached);
    useEffect(() => {
      if (Loaded) return;
      load().then(
        (module) => {
          cached = module[name];
          setLoaded(() => cached);
        },
        // Thrown inside an update, it reaches the nearest error boundary.
        (error: unknown) =>
          setLoaded(() => {
            throw error;
          }),
      );
    }, [Loaded]);

    if (Loaded) return <Loaded {...props} />;
    return <LoadingState className="transition-opacity delay-200 starting:opacity-0" />;
  };
}
