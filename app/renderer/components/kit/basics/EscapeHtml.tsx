import { type ElementType, useMemo } from 'react';
import { unescapeHtml } from '../../../core/helpers/escaping';

/** Components escape whatever they show, so a text that arrives escaped is turned back to be escaped only once. */
export const useEscapeHtml = (text: string) => useMemo(() => unescapeHtml(text), [text]);

export function EscapeHtml({ text, wrapper: Wrapper }: { text: string; wrapper?: ElementType }) {
  const shown = useEscapeHtml(text);
  return Wrapper ? <Wrapper>{shown}</Wrapper> : shown;
}
