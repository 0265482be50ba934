/** The marks of that name in the rendered charts. */
export const marks = (name: string): (HTMLElement | SVGElement)[] => [
  ...document.querySelectorAll<HTMLElement | SVGElement>(`[data-mark="${name}"]`),
];

export const textsOf = (name: string): string[] => marks(name).map((mark) => mark.textContent);

export const attributesOf = (name: string, attribute: string): (string | null)[] =>
  marks(name).map((mark) => mark.getAttribute(attribute));

export const numbersOf = (name: string, attribute: string): number[] =>
  attributesOf(name, attribute).map((value) => Number(value ?? Number.NaN));

/** The vertices of each polyline or polygon of that name. */
export const verticesOf = (name: string): { x: number; y: number }[][] =>
  attributesOf(name, 'points').map((points) =>
    (points ?? '').split(' ').map((pair) => {
      const [x = Number.NaN, y = Number.NaN] = pair.split(',').map(Number);
      return { x, y };
    }),
  );
