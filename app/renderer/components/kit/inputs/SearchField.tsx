import {
  type ChangeEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useCallback,
  useEffect,
  useState,
} from 'react';
import { takeFocus } from '../../focus/takeFocus';
import { type Hits, hearKey } from '../../hits';
import { useControlledState } from '../../islands/useControlledState';
import { useEvent } from '../../islands/useEvent';
import { IconButton } from '../basics';
import { Icon } from '../icons';
import { kitTexts } from '../kitTexts';
import styles from './fields.module.css';
import { TextField, type TextFieldProps } from './TextField';

interface SearchFieldProps extends Omit<TextFieldProps, 'value' | 'defaultValue' | 'onChange' | 'onFocus' | 'onBlur'> {
  value?: string;
  defaultValue?: string;
  /** Called once typing pauses, and at once when the field is cleared. */
  onChange?: (text: string) => void;
  debounceTimeout?: number;
  loading?: boolean;
  /** Decides the focused look in place of the field's own focus. */
  active?: boolean;
  endOnFocus?: ReactNode;
  /** Moves between the input and its own buttons are none. */
  onFocusChange?: (hasFocus: boolean) => void;
  /** Of the list that is searched, where its hits can be picked by keys. */
  hits?: Hits;
}

function useSearchText({ value, defaultValue = '', onChange, debounceTimeout = 500, hits }: SearchFieldProps) {
  const [isControlled] = useState(value !== undefined);
  const given = isControlled ? (value ?? '') : undefined;
  const [committed, commit] = useControlledState(given, defaultValue, onChange);
  const [text, setText] = useState(committed);
  const [lastGiven, setLastGiven] = useState(given);

  if (given !== lastGiven) {
    setLastGiven(given);
    if (value !== undefined) setText(value);
  }

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    function pause() {
      timer = setTimeout(() => (hits?.isAsked ? pause() : commit(text)), debounceTimeout);
    }
    pause();
    return () => clearTimeout(timer);
  }, [text, debounceTimeout, commit, hits]);

  const clear = () => {
    setText('');
    commit('');
  };
  return { text, setText, clear, commit };
}

const keepFocusInInput = (event: MouseEvent) => event.preventDefault();

/** By the element's own events: React hears none while it takes a dialog away, and then the focus comes back. */
function useFocusInside(onChange?: (isInside: boolean) => void) {
  const [isInside, setInside] = useState(false);
  const tell = useEvent((isNowInside: boolean) => {
    setInside(isNowInside);
    onChange?.(isNowInside);
  });
  const ref = useCallback(
    (element: HTMLElement | null) => {
      const listening = new AbortController();
      const follow = ({ type, relatedTarget }: FocusEvent) => {
        // The field's own buttons would vanish under the focus if a move to them counted as leaving.
        if (!element?.contains(relatedTarget as Node | null)) tell(type === 'focusin');
      };
      element?.addEventListener('focusin', follow, listening);
      element?.addEventListener('focusout', follow, listening);
      // An input may take the focus before this is called.
      if (element?.contains(document.activeElement)) tell(true);
      return () => listening.abort();
    },
    [tell],
  );
  return { isInside, ref };
}

export function SearchField({
  value,
  defaultValue,
  onChange,
  debounceTimeout,
  loading,
  active,
  endOnFocus,
  onFocusChange,
  hits,
  ...rest
}: SearchFieldProps) {
  const { t } = kitTexts();
  const { text, setText, clear, commit } = useSearchText({ value, defaultValue, onChange, debounceTimeout, hits });
  const { isInside: hasFocus, ref } = useFocusInside(onFocusChange);
  const isActive = active ?? hasFocus;

  useEffect(() => {
    hits?.type(hasFocus ? text : '');
  }, [hits, hasFocus, text]);
  useEffect(() => () => hits?.type(), [hits]);

  const handleChange = ({ target }: ChangeEvent<HTMLInputElement>) => {
    setText(target.value);
    // The next key may come before the field is drawn again.
    hits?.type(target.value);
  };

  const handleClear = (event: MouseEvent) => {
    clear();
    takeFocus(event.currentTarget.closest(`.${styles.root}`)?.querySelector('input'));
  };

  /** This Escape is spent on the text: the dialog or chat around the field stays open. */
  const handleKey = (event: KeyboardEvent) => {
    const { target } = event;
    if (target instanceof HTMLInputElement) hearKey(event.nativeEvent, hits, () => commit(target.value));
    if (event.key !== 'Escape' || !text) return;
    event.preventDefault();
    event.stopPropagation();
    clear();
  };

  const end = loading ? (
    <Icon.Loader size={18} />
  ) : (
    <div className={styles.endContainer} onMouseDownCapture={keepFocusInInput}>
      {isActive ? (
        <>
          {endOnFocus}
          <IconButton className={styles.clear} aria-label={t('clear')} onClick={handleClear}>
            <Icon.Cross size={24} />
          </IconButton>
        </>
      ) : (
        <Icon.Magnifier size={24} className={styles.magnifierIcon} />
      )}
    </div>
  );

  return (
    <TextField
      className={styles.search}
      type="search"
      value={text}
      focused={isActive}
      onChange={handleChange}
      onKeyDown={handleKey}
      {...rest}
      ref={ref}
      end={end}
    />
  );
}
