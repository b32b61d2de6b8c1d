export { pauseSound, takeSound } from './listening';
export { type SoundManager, soundManager } from './soundManager';
