/*
 * Gives forms their shared parts: a layout, a labelled field and two text inputs. FormField knows
 * nothing of its control: it clones its one child and hands it an id and aria props. A control
 * must therefore pass these on to its element, as TextInput and TextArea do by spreading the rest
 * of their props.
 */
import {
  Component,
  type ComponentProps,
  cloneElement,
  type FormEvent,
  type ReactElement,
  type ReactNode,
  type Ref,
} from "react";
import { classNames } from "../dom/classNames.ts";
import "./formParts.css";

interface FormLayoutProps {
  asForm?: boolean;
  /** Enter in a field or a submit button of the form; the page stays. */
  onSubmit?: () => void;
  children?: ReactNode;
}

export function FormLayout({ asForm, onSubmit, children }: FormLayoutProps) {
  // Without asForm there is no form element, so Enter submits nothing and onSubmit is not called.
  if (!asForm) return <div className="ui-form">{children}</div>;
  const submit = (event: FormEvent) => {
    event.preventDefault();
    onSubmit?.();
  };
  return (
    <form className="ui-form" noValidate onSubmit={submit}>
      {children}
    </form>
  );
}

interface ControlProps {
  id?: string;
  "aria-label"?: string;
  "aria-labelledby"?: string;
  "aria-describedby"?: string;
  "aria-invalid"?: boolean | "true" | "false" | "grammar" | "spelling";
}

interface FormFieldProps {
  label: ReactNode;
  /**
   * Counts in the row layout only; in a column the label gets no width.
   */
  labelWidth?: number;
  /** Keeps the label for assistive technology only. */
  labelHidden?: boolean;
  layout?: "row" | "column";
  error?: ReactNode;
  description?: ReactNode;
  id?: string;
  /** Content behind the control. */
  action?: ReactNode;
  children: ReactElement<ControlProps>;
}

/**
 * Shared by all fields of the page, since two equal ids would tie a label to the wrong control.
 */
let lastId = 0;

/** One control with its label and a line of help or error, tied together for screen readers. */
export class FormField extends Component<FormFieldProps> {
  private readonly ownId = `ui-field-${++lastId}`;

  override render() {
    const { label, labelWidth, labelHidden, layout = "row", action } = this.props;
    const { error, description, children: control } = this.props;
    // The field's own id goes before that of the control, and the other ids follow from it: "name"
    // gives "name-label" and "name-help".
    const id = this.props.id ?? control.props.id ?? this.ownId;
    // An error takes the place of the description, which comes back once the error is empty.
    const help = error || description;
    const helpId = help ? `${id}-help` : undefined;
    return (
      <div className={`ui-form-field ui-form-field-${layout}`}>
        <label
          id={`${id}-label`}
          htmlFor={id}
          className={classNames("ui-form-label", labelHidden && "ui-only-spoken")}
          style={layout === "row" ? { width: labelWidth } : undefined}
        >
          {label}
        </label>
        <div className="ui-form-control">
          {cloneElement(control, {
            id,
            // A label can't name every kind of control by itself.
            "aria-labelledby": control.props["aria-label"] ? undefined : `${id}-label`,
            "aria-describedby": classNames(control.props["aria-describedby"], helpId),
            "aria-invalid": error ? true : control.props["aria-invalid"],
          })}
          {help && (
            <div
              id={helpId}
              role={error ? "alert" : undefined}
              className={error ? "ui-field-error" : "ui-field-help"}
            >
              {help}
            </div>
          )}
        </div>
        {action && <div className="ui-form-action">{action}</div>}
      </div>
    );
  }
}

interface TextInputProps extends ComponentProps<"input"> {
  inputRef?: Ref<HTMLInputElement>;
}

/**
 * The element is reached by inputRef: it is set after the spread, so a ref among the other props
 * would be replaced.
 */
export function TextInput({ inputRef, className, type = "text", ...rest }: TextInputProps) {
  return (
    <input {...rest} ref={inputRef} type={type} className={classNames("ui-input", className)} />
  );
}

interface TextAreaProps extends ComponentProps<"textarea"> {
  inputRef?: Ref<HTMLTextAreaElement>;
}

export function TextArea({ inputRef, className, ...rest }: TextAreaProps) {
  return <textarea {...rest} ref={inputRef} className={classNames("ui-input", className)} />;
}
