/** The states of the field's markup that undo and redo walk through. No state stands twice in a row. */
export class FormattingHistoryModel {
  private history: string[] = [];
  private currentIndex = -1;

  isEmptyHistory(): boolean {
    return this.history.length === 0;
  }

  isStateInHistory(markup: string): boolean {
    return markup === this.getSateByCurrentIndex();
  }

  isUndoAllowed(markup: string): boolean {
    return !this.isEmptyHistory() && (this.currentIndex > 0 || !this.isStateInHistory(markup));
  }

  isRedoAllowed(): boolean {
    return this.currentIndex < this.history.length - 1;
  }

  /** Starts over from this state. */
  updateHistory(markup: string): void {
    this.resetHistory();
    this.pushState(markup);
  }

  pushState(markup: string): void {
    this.history.length = this.currentIndex + 1;
    if (!this.isStateInHistory(markup)) this.currentIndex = this.history.push(markup) - 1;
  }

  /** What was typed since the last state becomes the state to redo. */
  undo(markup: string): string | null {
    if (!this.isUndoAllowed(markup)) return null;
    if (!this.isStateInHistory(markup)) this.pushState(markup);
    return this.history[--this.currentIndex] ?? null;
  }

  redo(): string | null {
    return this.isRedoAllowed() ? (this.history[++this.currentIndex] ?? null) : null;
  }

  getSateByCurrentIndex(): string | undefined {
    return this.history[this.currentIndex];
  }

  getFormattingStart(): string | undefined {
    return this.history[0];
  }

  resetHistory(): void {
    this.history = [];
    this.currentIndex = -1;
  }
}
