import type Backbone from 'backbone';
import _ from 'underscore';

interface Notes {
  /** The answer, with what the record has learnt since in place of the same fields. */
  over<Answer extends object>(answer: Answer): Answer;
  stop(): void;
}

/** For as long as a request about the record is under way: events may overtake its answer, and then know better. */
export function noteChanges(record: Backbone.Model): Notes {
  const changed = new Set<string>();
  const note = () => {
    for (const name of Object.keys(record.changedAttributes() || {})) changed.add(name);
  };
  record.on('change', note);
  return {
    over: (answer) => ({
      ...answer,
      ..._.pick(record.attributes, (_value, name) => changed.has(name) && name in answer),
    }),
    stop: () => void record.off('change', note),
  };
}
