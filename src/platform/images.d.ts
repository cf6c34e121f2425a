/** Pictures that travel with the app, for image components. */
declare module '*.png' {
  const image: number;
  export default image;
}

declare module '*.webp' {
  const image: number;
  export default image;
}
