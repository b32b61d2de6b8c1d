export { type SoundManager, soundManager } from './soundManager';
