import { createRoot } from "react-dom/client";
import { StartPage } from "./StartPage.tsx";

document.getElementById("appLoadingScreen")?.remove();
createRoot(document.getElementById("root") as HTMLElement).render(<StartPage />);
