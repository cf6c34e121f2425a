/** Pictures that are bundled with the app, in the form that image components take. */
declare module '*.png' {
  const image: number;
  export default image;
}

declare module '*.webp' {
  const image: number;
  export default image;
}
