export { type Decor, type DecorLayer, type DecorSlot, layersIn } from './decor';
export { HomeDecorLayer } from './decor-layer';
export { HomeDecorHost, HomeDecorOverlay, noteShelfTabPlace } from './host';
export { type DecorFrame, navLayersReach } from './place';
export { adoptHomeDecor, decorVer } from './remote-themes';
export { useHomeDecor } from './use-home-decor';
