/*
 * Branching and comparison helpers for templates. Most pair a two-operand test with one shared
 * answering step, which renders a branch for a block call and returns a boolean for an inline one.
 * The switch and case helpers work together through a temporary key on the context object, so a
 * case has to be rendered with the same context as its switch.
 */
import type { HelperOptions } from 'handlebars';
import type { CallOptions, Helper } from './helperTypes';

type Test = (left: never, right: never) => unknown;

// biome-ignore lint/suspicious/noDoubleEquals: templates compare numbers from the server with literal texts
const isLooselyEqual = (left: unknown, right: unknown) => left == right;

const OPERATORS = {
  '==': isLooselyEqual,
  '===': (left, right) => left === right,
  '!=': (left, right) => !isLooselyEqual(left, right),
  '!==': (left, right) => left !== right,
  '<': (left, right) => left < right,
  '<=': (left, right) => left <= right,
  '>': (left, right) => left > right,
  '>=': (left, right) => left >= right,
  '&&': (left, right) => left && right,
  '||': (left, right) => left || right,
} satisfies Record<string, Test>;

function answer(context: unknown, holds: unknown, { fn, inverse }: CallOptions): string | boolean {
  // Forces a boolean because `&&` and `||` hand back an operand: inline, 0 && 5 gives false, not
  // 0.
  if (!fn || !inverse) return Boolean(holds);
  return holds ? fn(context) : inverse(context);
}

/** As a block it picks a branch, inline it gives the truth value. The right operand may come as `compare`. */
function condition(test: Test): Helper {
  return function (this: unknown, ...args: unknown[]) {
    // Popping the options first leaves only operands in `args`: two for `gte a b`, one for `gte a
    // compare=5`, which then reads the hash.
    const options = args.pop() as CallOptions;
    const right = args.length > 1 ? args[1] : options.hash.compare;
    return answer(this, test(args[0] as never, right as never), options);
  };
}

interface SwitchContext {
  _switch_value_?: unknown;
}

export const logicHelpers: Record<string, Helper> = {
  switch(this: SwitchContext, value: unknown, options: HelperOptions) {
    // Keeps the value of an enclosing switch on the same context. Without one this is `false`,
    // which `Object.assign` ignores.
    const outer = Object.hasOwn(this, '_switch_value_') && { _switch_value_: this._switch_value_ };
    this._switch_value_ = value;
    try {
      return options.fn(this);
    } finally {
      // Runs even when the block throws, so the key doesn't stay on the caller's object, and cases
      // after a nested switch compare with the outer value again.
      delete this._switch_value_;
      Object.assign(this, outer);
    }
  },

  case(this: SwitchContext, value: unknown, options: HelperOptions) {
    // Strict comparison: a case of "1" doesn't match the number 1.
    return value === this._switch_value_ ? options.fn(this) : '';
  },

  ifCond(this: unknown, left: never, operator: keyof typeof OPERATORS, right: never, options: CallOptions) {
    // An operator that isn't in the table counts as false and takes the inverse branch. `hasOwn`
    // keeps inherited names such as `toString` from being called.
    return answer(this, Object.hasOwn(OPERATORS, operator) && OPERATORS[operator](left, right), options);
  },

  if_eq: condition(OPERATORS['==']),
  unless_eq: condition(OPERATORS['!==']),
  unless_and: condition((left, right) => !(left && right)),
  strictlyEqual: condition(OPERATORS['===']),
  gte: condition(OPERATORS['>=']),
  gt: condition(OPERATORS['>']),
  lt: condition(OPERATORS['<']),
  lte: condition(OPERATORS['<=']),
  if_includes: condition((list: unknown, value) => Array.isArray(list) && list.includes(value)),
};
