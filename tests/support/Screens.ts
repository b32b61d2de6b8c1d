import type { takePictures } from './takePictures';
import type { World } from './World';

/** The default export of a "NAME.screens" file: leads the running program to its screens and shoots each. */
export type Screens = (tools: Pick<World, 'server' | 'launch'> & { shoot: typeof takePictures }) => Promise<void>;
