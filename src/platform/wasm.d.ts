/** Bundled as an asset, which Metro names by a number. */
declare module '*.wasm' {
  const asset: number;
  export default asset;
}
