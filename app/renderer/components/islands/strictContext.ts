/*
 * Makes contexts that start as null and reads them with a check, so a component outside its
 * provider throws at once.
 */
import { type Context, createContext, useContext } from 'react';

export function createStrictContext<Value>(): Context<Value | null> {
  return createContext<Value | null>(null);
}

export function useStrictContext<Value>(context: Context<Value | null>): Value {
  const value = useContext(context);
  if (value === null || value === undefined) throw new Error('Strict context not passed');
  return value;
}
