import type { Area } from '../core';
import { type Feature, settingsOf } from './settings';
import { systemRoutes } from './systemRoutes';

export const system = {
  routes: systemRoutes,
  knobs: (state) => ({
    setVersion(version: string): void {
      settingsOf(state).version = version;
    },
    setFeature(name: Feature, isOn: boolean): void {
      settingsOf(state).features[name] = isOn;
    },
    addLanguage(code: string, name: string, nativeName = name): void {
      settingsOf(state).languages.push({ code, name, nativeName, rtl: false });
    },
    /** The clock that stamps messages jumps to this time and runs on. */
    setClock(timeMs: number): void {
      state.clockOffsetMs = timeMs - Date.now();
    },
    advanceClock(byMs: number): void {
      state.clockOffsetMs += byMs;
    },
    /** The lived-in organisation of `npm start`. Turn it before anybody signs in. */
    addSamples: (): void => state.addSamples(),
    /** Gives Anna this many more chats, the same at every start. It tells nobody. */
    addLargeAccount: (chatCount = 5000): void => state.addLargeAccount(chatCount),
  }),
} satisfies Area;
