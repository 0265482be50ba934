declare module 'virtual:icon-font.css';
