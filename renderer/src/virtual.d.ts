declare module 'virtual:icon-font.css';

declare module 'virtual:report-fonts' {
  /** TrueType files, each with the letters that it is meant for. */
  const fonts: readonly { name: string; letters: string; base64: string }[];
  export default fonts;
}
