export function setButtonDisabled($buttons: JQuery, isDisabled: boolean): void {
  $buttons.prop('disabled', isDisabled).toggleClass('button--disabled', isDisabled);
}
